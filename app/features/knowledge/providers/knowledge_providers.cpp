/*
 * Derives what the knowledge pages show from the profile, the clock, the preferences and the local
 * database. The birth date, due date, postpartum start, today and the corrected-age switch flow
 * into one StageCoordinate; watchGuides() takes the day of a stage from it and matches that
 * against the stored guides of the current language. Network answers never reach a reader
 * directly: check() writes them to the database, and the notifier reads its guides from there. A
 * failed request thus leaves the stored guides in place.
 */
#include "features/knowledge/providers/knowledge_providers.h"

#include "core/l10n/app_text.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences_provider.h"
#include "features/account/providers/cloud_providers.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/due_date_provider.h"
#include "features/profile/providers/postpartum_provider.h"

using namespace std::chrono_literals;

static constexpr auto correctedAge = "tandri_use_corrected_age";

CorrectedAgeNotifier::CorrectedAgeNotifier()
    : DerivedHolder([](Observer& reader) {
        reader.watch(preferencesProvider);
        return Preferences::instance().boolean(correctedAge).value_or(false);
      }) {}

// Writes the preference and sets no value here; the reader in the constructor takes it from the
// preferences again.
void CorrectedAgeNotifier::setEnabled(bool on) { Preferences::instance().save(correctedAge, on); }

const Provider<CorrectedAgeNotifier> correctedAgeEnabledProvider;

const DerivedProvider<StageCoordinate> stageCoordinateProvider{[](Observer& reader) {
  return StageCoordinate::compute(reader.watch(babyBirthDateProvider), reader.watch(dueDateProvider),
                                  reader.watch(todayProvider), reader.watch(postpartumStartDateProvider),
                                  reader.watch(correctedAgeEnabledProvider));
}};

const DerivedProvider<std::optional<QUrl>> knowledgeBaseOriginProvider{[](Observer& reader) {
  const auto service = reader.watch(cloudEndpointProvider);
  return service ? std::optional(service->baseUri) : std::nullopt;
}};

StageGuidesNotifier::StageGuidesNotifier(const QString& localeTag)
    : DatabaseNotifier({"knowledge_article_cache"}), locale(localeTag) {
  // Connected before the first check(), so a return to the program can ask again if that one
  // brings nothing.
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, &StageGuidesNotifier::checkAgain);
  check();
}

QList<StageGuide> StageGuidesNotifier::readDatabase() { return KnowledgeRepository::loadCached(locale); }

void StageGuidesNotifier::checkAgain() {
  // The absolute difference matters when the clock is set back: asked at 10:00 and now 09:00 gives
  // 60 minutes, so it asks, where a plain difference would block until 10:01.
  if (value().valueOr({}).isEmpty() && std::chrono::abs(Instant::now() - asked) >= 1min) check();
}

Job<bool> StageGuidesNotifier::check() {
  const auto origin = read(knowledgeBaseOriginProvider);
  if (!origin) co_return false;
  asked = Instant::now();
  // The member gets a fresh token before the old one is cancelled, so the request below does not
  // start out cancelled.
  std::exchange(asking, {}).cancel();
  try {
    auto request = KnowledgeRepository::request(*origin, locale);
    request.until = asking;
    KnowledgeRepository::storeReply(locale,
                                    co_await holderOf(cloudTransportProvider).send(std::move(request)));
    co_return true;
  } catch (const std::exception& failure) {
    qInfo("the guides stay as they are: %s", typeid(failure).name());
  }
  co_return false;
}

const ProviderFamily<StageGuidesNotifier, QString> stageGuidesProvider;

static std::optional<qint64> dayOf(Observer& reader, const QString& stage) {
  const auto coordinate = reader.watch(stageCoordinateProvider);
  if (stage == "postpartum") return coordinate.postpartumDay;
  if (stage != "pregnancy") return coordinate.babyDay;
  // A pregnancy that goes on beyond its last day has no day any more, but it is not at its beginning again.
  const auto due = reader.watch(dueDateProvider);
  // The largest number lies after all guides, so matchStageGuide() picks the last one instead of
  // the first.
  if (!coordinate.pregnancyDay && due && due < reader.watch(todayProvider))
    return std::numeric_limits<qint64>::max();
  return coordinate.pregnancyDay;
}

GuidesOfStage watchGuides(Observer& reader, const QString& stage) {
  GuidesOfStage result{.day = dayOf(reader, stage)};
  for (const auto& guide : reader.watch(stageGuidesProvider(AppText::languageTag())).valueOr({}))
    if (guide.stage == stage) result.guides += guide;
  result.today = matchStageGuide(result.guides, result.day);
  return result;
}

GuideChecklistNotifier::GuideChecklistNotifier(const QString& slug)
    : DatabaseNotifier({"knowledge_checklist_state"}), slug(slug) {}

QSet<QString> GuideChecklistNotifier::readDatabase() { return KnowledgeRepository::checkedItems(slug); }

const ProviderFamily<GuideChecklistNotifier, QString> guideChecklistProvider;
