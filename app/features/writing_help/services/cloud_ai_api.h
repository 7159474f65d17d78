#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/writing_help/models/cloud_ai_task.h"

// What the service is asked about the writing help.

Job<std::vector<CloudAIModel>> aiModels(CloudSignIn& cloud);
Job<CloudAIJob> sendAI(CloudSignIn& cloud, CloudWrite request);
Job<CloudAIJob> aiJob(CloudSignIn& cloud, QString id);

// After it nothing comes of the request that began the task, whether or not it had arrived.
Job<> abandonAI(CloudSignIn& cloud, QString id, QString key, QString requestHash);
