#pragma once
#include <QSslServer>

#include "cloud/cloud_service.h"

// The service behind HTTPS, on this machine only. Its certificate is made at the start.
class ServiceServer : public QSslServer {
 public:
  // Writes the certificate to the file, for whoever is to trust it; a test trusts it at once.
  explicit ServiceServer(CloudService& service, quint16 port = 0, const QString& certificateFile = {});

  QUrl origin() const;

 private:
  void serve(QSslSocket* socket);
  static void send(QSslSocket* socket, const ServiceReply& reply);

  CloudService& service;
};
