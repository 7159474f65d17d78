#include "core/cloud/secure_store.h"

#include <qt6keychain/keychain.h>

#include <QCoroDBusPendingCall>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDBusObjectPath>
#include <QDBusServiceWatcher>
#include <QLibrary>

using Attributes = QMap<QString, QString>;
Q_DECLARE_METATYPE(Attributes)

static constexpr auto service = "tandri_cloud_session";

// Only what can be read back has been kept, and only what cannot be found any more has gone.
Job<> SecureStore::write(QString name, QString text) {
  co_await put(name, text);
  requireSecured(co_await read(name) == text);
}
Job<> SecureStore::remove(QString name) {
  co_await take(name);
  requireSecured(!co_await read(name));
}

// libsecret 0.20, which QtKeychain loads, does not get over a keyring that is started again. It goes on with
// the session of the old one, and is refused everything.
static void forgetSession() {
  if (const auto forget = QLibrary::resolve("secret-1", 0, "secret_service_disconnect")) forget();
}

// It also crashes when the new one tells of its collections, as KeePassXC does. Nobody here needs to know.
static void ignoreSignals() {
  using Handler = void (*)();
  const auto type = (size_t (*)())QLibrary::resolve("secret-1", 0, "secret_service_get_type");
  const auto used = (void* (*)(size_t))QLibrary::resolve("gobject-2.0", 0, "g_type_class_peek");
  const auto replace = (void (*)(const char*, size_t, Handler))QLibrary::resolve(
      "gobject-2.0", 0, "g_signal_override_class_handler");
  if (type && used && replace && used(type())) replace("g-signal", type(), [] {});
}

// Through QtKeychain, never into its plain file. Nothing that it or the keyring says is told to anyone.
class SystemKeyring : public SecureStore {
 public:
  SystemKeyring() { qDBusRegisterMetaType<Attributes>(); }

  bool exists() const override {
    const auto* const bus = QDBusConnection::sessionBus().interface();
    if (!bus) return false;
    const QStringList services =
        bus->registeredServiceNames().value() + bus->activatableServiceNames().value();
    return std::ranges::any_of(services, [](const QString& name) {
      return name == "org.freedesktop.secrets" || name.startsWith("org.kde.kwalletd");
    });
  }

  Job<std::optional<QString>> read(QString name) override {
    QKeychain::ReadPasswordJob question(service);
    const auto error = co_await ask(&question, name);
    requireSecured(error == QKeychain::NoError || error == QKeychain::EntryNotFound);
    surviveRestarts();
    if (error == QKeychain::NoError) {
      requireSecured(!question.textData().isEmpty());  // KWallet has failed: nothing empty is ever kept
      co_return question.textData();
    }
    co_await requireNothingThere(name);
    co_return std::nullopt;
  }

  Job<> put(QString name, QString text) override {
    QKeychain::WritePasswordJob question(service);
    question.setTextData(text);
    const auto error = co_await ask(&question, name);
    requireSecured(error == QKeychain::NoError);
  }

  Job<> take(QString name) override {
    QKeychain::DeletePasswordJob question(service);
    const auto error = co_await ask(&question, name);
    requireSecured(error == QKeychain::NoError || error == QKeychain::EntryNotFound);
  }

 private:
  void surviveRestarts() {
    if (restarts) return;
    restarts = new QDBusServiceWatcher("org.freedesktop.secrets", QDBusConnection::sessionBus(),
                                       QDBusServiceWatcher::WatchForOwnerChange, this);
    connect(restarts, &QDBusServiceWatcher::serviceOwnerChanged, this, forgetSession);
    static const int deaf = (ignoreSignals(), 0);
    Q_UNUSED(deaf);
  }

  static Job<QKeychain::Error> ask(QKeychain::Job* question, const QString& name) {
    Completer<QKeychain::Error> answer;
    question->setAutoDelete(false);
    question->setKey(name);
    connect(question, &QKeychain::Job::finished, question,
            [answer](QKeychain::Job* job) mutable { answer.complete(job->error()); });
    question->start();
    return answer.job();
  }

  Job<QDBusMessage> replyTo(QDBusMessage question) {
    const auto call = QDBusConnection::sessionBus().asyncCall(question);
    auto waiting = qCoro(call);
    co_return co_await waiting.waitForFinished();
  }

  // A locked keyring answers like an empty one: this looks at the names only, and asks nobody to unlock it.
  Job<> requireNothingThere(QString name) {
    requireSecured(!co_await hidesNames());
    auto question = QDBusMessage::createMethodCall("org.freedesktop.secrets", "/org/freedesktop/secrets",
                                                   "org.freedesktop.Secret.Service", "SearchItems");
    question << QVariant::fromValue(Attributes{{"server", service}, {"user", name}});
    const QDBusMessage reply = co_await replyTo(question);
    if (reply.errorName() == "org.freedesktop.DBus.Error.ServiceUnknown")
      co_return;  // another kind of keyring
    const auto found = reply.arguments();
    requireSecured(found.size() == 2);
    for (const QVariant& items : found)  // the unlocked ones, the locked ones
      requireSecured(qdbus_cast<QList<QDBusObjectPath>>(items).isEmpty());
  }

  // As KeePassXC does while it is locked. It also asks the user to unlock it whenever somebody looks.
  Job<bool> hidesNames() {
    const auto bus = QDBusConnection::sessionBus();
    const auto owner = [&](const char* name) { return bus.interface()->serviceOwner(name).value(); };
    const QString keePass = bus.interface() ? owner("org.keepassxc.KeePassXC.MainWindow") : QString();
    if (keePass.isEmpty() || keePass != owner("org.freedesktop.secrets")) co_return false;
    auto question =
        QDBusMessage::createMethodCall("org.freedesktop.secrets", "/org/freedesktop/secrets/aliases/default",
                                       "org.freedesktop.DBus.Properties", "Get");
    question << "org.freedesktop.Secret.Collection" << "Locked";
    const QDBusMessage reply = co_await replyTo(question);
    co_return reply.arguments().value(0).value<QDBusVariant>().variant().toBool();
  }

  QDBusServiceWatcher* restarts = nullptr;
};

const Provider<SecureStore> secureStoreProvider([] { return std::make_unique<SystemKeyring>(); });
