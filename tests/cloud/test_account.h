#pragma once
#include "cloud/cloud_service.h"
#include "features/account/providers/cloud_account_provider.h"

// The program's cloud account, once nothing is being done with it any more.
CloudAccountState settledAccount();

// Signs the program in, as its form does. The account is made when there is none.
CloudAccountState signIn(CloudService& service, const QString& email = "mei@example.com");
