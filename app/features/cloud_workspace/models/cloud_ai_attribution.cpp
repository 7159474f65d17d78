/*
 * Reads, writes and words the mark of a suggestion that was taken into an entry. The mark holds a
 * hash and not the suggested text, so it can tell whether the entry still reads the same, but not
 * what has changed. fromMap() checks the form of the fields, and toMap() writes the same four
 * keys.
 */
#include "features/cloud_workspace/models/cloud_ai_attribution.h"

#include <QCryptographicHash>
#include <QRegularExpression>

#include "core/cloud/cloud_map.h"
#include "core/l10n/app_text.h"

QString cloudAIHash(const QString& text) {
  // Lower-case hex of 64 characters, the form that fromMap() asks for; label() compares the two as
  // text.
  return QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256).toHex();
}

QString cloudAIProvider(const QString& provider) {
  if (provider == "qwen") return AppText::translate("千问");
  if (provider == "doubao") return AppText::translate("豆包");
  return provider == "openai" ? QString("OpenAI") : provider;
}

CloudAIAttribution CloudAIAttribution::fromMap(const Json& map) {
  static const QRegularExpression hash(QRegularExpression::anchoredPattern("[a-f0-9]{64}"));
  const CloudMap from(map);
  from.requireKeys({"task_id", "provider", "model", "output_hash"});
  CloudAIAttribution mark{.taskId = from.id("task_id"),
                          .provider = from.oneOf("provider", {"qwen", "doubao", "openai"}),
                          .model = from.text("model"),
                          .outputHash = from.text("output_hash")};
  // The limit counts bytes, not characters: 33 Chinese characters of three bytes make 99 and fit,
  // 34 make 102 and do not.
  const auto bytes = mark.model.toUtf8().size();
  from.require(bytes >= 1 && bytes <= 100 && hash.match(mark.outputHash).hasMatch() &&
               std::ranges::none_of(mark.model, [](QChar c) { return c <= u' ' || c == u'\x7f'; }));
  return mark;
}

Json CloudAIAttribution::toMap() const {
  return {{"task_id", taskId}, {"provider", provider}, {"model", model}, {"output_hash", outputHash}};
}

QString CloudAIAttribution::label(const QString& body) const {
  // One changed space is enough to differ, and putting the suggestion back makes it match again.
  return outputHash == cloudAIHash(body) ? AppText::translate("AI 辅助 · 已采用建议稿")
                                         : AppText::translate("曾使用 AI 辅助 · 文字已修改或恢复");
}

QString CloudAIAttribution::source() const {
  return AppText::translate("最近采用：{0} / {1}", {cloudAIProvider(provider), model});
}

QString CloudAIAttribution::description(const QString& body) const {
  return QStringList{label(body), source(),
                     AppText::translate("来源记录不代表内容已核实，也不表示全部文字由 AI 生成。")}
      .join('\n');
}
