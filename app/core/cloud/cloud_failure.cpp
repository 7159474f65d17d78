/*
 * Sorts the failures of the cloud by what can be done about them, and finds the words for the
 * user. A failure is a code, from the service or from the client itself, with the HTTP status if
 * there was an answer. The tests build on one another: passes() includes isOffline(),
 * rejectsSession() includes requiresLogin(), and isRefusal() leaves out whatever rejectsSession()
 * claims. CloudApi::request() relies on rejectsSession() to decide whether to signal that a
 * session is no longer accepted. The words depend on the code alone, never on the status.
 */
#include "core/cloud/cloud_failure.h"

#include "core/l10n/app_text.h"

// The base class gets a technical text such as "CloudFailure(timeout)"; what the user reads comes
// from message(). As a UserFailure it is not logged when the object that waited for it is gone,
// see JobOutcome::leave(). The status stays empty for failures found before or without an answer,
// such as the session_expired of check().
CloudFailure::CloudFailure(const QString& code, std::optional<int> status)
    : UserFailure("CloudFailure(" + code + ")"), code(code), status(status) {}

// Goes by the code alone, since there is usually no status without an answer.
bool CloudFailure::isOffline() const { return code == "network_unavailable" || code == "timeout"; }

// What may succeed later with nothing changed: no connection, or too many requests. An empty
// status equals no number, so the comparison needs no test of its own. A 503 with "server_error"
// does not count.
bool CloudFailure::passes() const { return isOffline() || status == 429; }

// Both halves are needed: the service says it with a 401, whatever the code, while check() finds
// an expired session before sending and has no status to give. A 403 does not count, as it leaves
// the sign-in itself valid.
bool CloudFailure::requiresLogin() const { return status == 401 || code == "session_expired"; }

// True when the session as a whole is of no more use, and not just this one request. For a call
// with a session, request() then emits sessionRejected, unless the call is marked
// deletionReceiptOnly; so a code added here ends sessions wherever it turns up. A missing
// permission such as "read_only" does not belong here, unless it comes with a 401.
bool CloudFailure::rejectsSession() const {
  return requiresLogin() || code == "identity_mismatch" || code == "region_mismatch" ||
         code == "account_region_mismatch";
}

// True when the service has judged this very request and sending the same again would change
// nothing. Without a status it is false, so a lost connection is never taken for a refusal.
bool CloudFailure::isRefusal() const {
  // Statuses in the 400s that speak of the moment and not of the content: not signed in, timed
  // out, too early, too many.
  static const QSet<int> passing{401, 408, 425, 429};
  // These tell of the state the service or the syncing is in. They are no verdict on the request,
  // even with a status such as 409.
  static const QSet<QString> aboutTheService{"cursor_reset_required", "restore_generation_changed",
                                             "recovery_in_progress"};
  // An empty status compares as less than 400, so the chain ends before *status is read; the range
  // test has to stay in front. Traced: "version_conflict" with 409 is a refusal,
  // "cursor_reset_required" with 409 is not, and neither is any code with 500 or "region_mismatch"
  // with 403.
  return status >= 400 && status < 500 && !passing.contains(*status) && !aboutTheService.contains(code) &&
         !rejectsSession();
}

// What each code says to the user; some say the same. The other languages are in texts.tsv beside this file.
static constexpr struct {
  // One or more whole codes, parted by a single space. Where a list runs over two literals, the
  // compiler joins them as they stand, so the first must end with the space; otherwise two codes
  // would melt into one that matches neither.
  const char* codes;
  // Kept in the source language: QT_TR_NOOP only marks the text, and message() has it translated
  // when it is asked for. Limits in these sentences are written out by hand. The 60 characters of
  // a baby's name, for one, are also tested in CloudBaby::fromMap, and both have to change
  // together.
  const char* text;
} texts[] = {
    // Sign-in and account
    {"region_mismatch account_region_mismatch", QT_TR_NOOP("云端环境不匹配，已停止连接。")},
    {"identity_mismatch", QT_TR_NOOP("账户信息不匹配，请重新登录。")},
    {"session_expired authentication_required", QT_TR_NOOP("登录已过期，请重新登录。")},
    {"email_auth_not_configured", QT_TR_NOOP("邮箱服务尚未配置，请稍后再试。")},
    {"email_delivery_unavailable", QT_TR_NOOP("邮件发送结果暂未确认，请重试原发送请求。")},
    {"invalid_email", QT_TR_NOOP("请输入有效的邮箱地址。")},
    {"invalid_password", QT_TR_NOOP("密码至少 12 个字符，且不超过 128 字节。")},
    {"email_credentials_invalid", QT_TR_NOOP("邮箱或密码不正确，请检查后重试。")},
    {"email_code_invalid", QT_TR_NOOP("验证码不正确或已过期，请检查或重新获取。")},
    {"email_already_registered", QT_TR_NOOP("此邮箱已注册，请登录或找回密码。")},
    {"email_rate_limited", QT_TR_NOOP("操作过于频繁，请稍后再试。")},
    {"auth_request_expired", QT_TR_NOOP("此操作已过期，请重新发起。")},
    {"invalid_login", QT_TR_NOOP("登录信息不完整，请检查后重试。")},
    {"secure_storage_failed", QT_TR_NOOP("无法访问设备安全存储，请解锁设备后重试。")},
    {"deletion_receipt_pending", QT_TR_NOOP("本机还有待核对的注销申请，请先查询或重试原申请。")},
    {"deletion_receipt_invalid",
     QT_TR_NOOP("注销回执暂时无法核对，请保留本机资料并联系支持；不会自动新建申请。")},
    {"credential_cleanup_required", QT_TR_NOOP("此登录已停用，请先清除残留登录凭证。本机记录未删除。")},
    {"session_changed", QT_TR_NOOP("登录状态已改变，本机内容未删除。")},
    {"account_deletion_requires_confirmation invalid_account_deletion_confirmation "
     "account_deletion_confirmation_expired account_deletion_impact_changed",
     QT_TR_NOOP("注销预览已失效，请重新读取影响预览。")},
    {"account_deletion_pending account_deletion_already_requested",
     QT_TR_NOOP("注销申请已提交，账户会话已全部停止。")},
    {"account_deletion_disabled", QT_TR_NOOP("账户注销暂未开放，请联系支持。")},
    {"account_deleted", QT_TR_NOOP("此账户已注销，不能重新登录。")},
    {"session_current_revoke_forbidden current_session_cannot_be_revoked",
     QT_TR_NOOP("当前设备会话不能从本设备撤销。")},
    {"session_not_found", QT_TR_NOOP("该设备会话已经失效或被撤销。")},
    // The service
    {"restore_generation_changed", QT_TR_NOOP("云端正在进行恢复核对，已暂停同步写入。")},
    {"rate_limited challenge_capacity", QT_TR_NOOP("操作较频繁，请稍后重试。")},
    {"timeout network_unavailable", QT_TR_NOOP("暂时无法连接，请检查网络后重试。")},
    // Syncing and records
    {"version_conflict", QT_TR_NOOP("云端已有新的修改，本机内容已保留。")},
    {"local_version_conflict", QT_TR_NOOP("记录已发生变化，请重新打开；未采用的内容仍保留。")},
    {"sync_paused", QT_TR_NOOP("同步已暂停，本机内容未删除。")},
    {"pending_receipt", QT_TR_NOOP("部分上传结果尚未确认，内容和重试请求已保留。")},
    {"restore_confirmation_required", QT_TR_NOOP("云端记录已删除，恢复前需要单独确认。")},
    {"cursor_reset_required", QT_TR_NOOP("云端状态需要重新核对，已停止同步并保留本机内容。")},
    {"recovery_in_progress", QT_TR_NOOP("正在重新核对云端记录，本机内容已保留，可继续同步。")},
    {"cloud_record_missing", QT_TR_NOOP("云端未找到这条记录，已保留本机副本，需单独确认。")},
    {"cloud_history_changed", QT_TR_NOOP("云端历史版本发生变化，请对照两份内容。")},
    {"cloud_readers_changed", QT_TR_NOOP("云端恢复后，能看到这篇回忆的人变多了，请选择保留哪一份。")},
    {"snapshot_expired", QT_TR_NOOP("本轮核对已过期，请继续同步重新核对。")},
    {"snapshot_capacity", QT_TR_NOOP("已有多台设备正在核对，请稍后重试。")},
    {"snapshot_too_large", QT_TR_NOOP("记录数量超过当前核对容量，本机内容已保留。")},
    {"access_revoked read_only", QT_TR_NOOP("当前账户没有修改权限，本机未上传内容已保留。")},
    {"local_storage_failed", QT_TR_NOOP("无法完成本机保存，请检查设备空间后重试。")},
    {"consent_required", QT_TR_NOOP("请先确认同步授权，原记录未改动。")},
    {"invalid_baby", QT_TR_NOOP("请填写 1 到 60 字的宝宝昵称，并检查日期。")},
    {"future_birth_date future_event_date", QT_TR_NOOP("出生或发生日期不能晚于今天。")},
    {"baby_setup_pending", QT_TR_NOOP("宝宝档案尚未确认上传，相关日记仍保存在本机待同步。")},
    {"baby_edit_pending", QT_TR_NOOP("上一份档案修改仍待确认，请先核对结果。")},
    {"invalid_member_profile", QT_TR_NOOP("请检查称呼和与宝宝的关系。")},
    {"invalid_role", QT_TR_NOOP("请选择共同照护者或只读亲友。")},
    {"preferences_conflict", QT_TR_NOOP("宝宝档案或照护设置有两份修改，请在同步中心核对。")},
    {"mode_migration_review_required",
     QT_TR_NOOP(
         "部分本机记录已复制后修改、归属其他宝宝或附件不完整。请先在同步中心核对；原记录与备份仍保留。")},
    {"migration_changed", QT_TR_NOOP("预览后记录或归属已改变，请重新预览；原记录未改动。")},
    {"backup_failed", QT_TR_NOOP("备份未能校验，已停止复制，原记录未改动。")},
    {"invalid_request invalid_record", QT_TR_NOOP("请检查记录内容后重试。")},
    {"record_in_trash", QT_TR_NOOP("这条记录已在回收站，请先确认是否恢复。")},
    {"record_erased", QT_TR_NOOP("这条云端日记已永久删除，不能继续编辑或恢复。")},
    {"erasure_check_required", QT_TR_NOOP("需要先核对这条记录的删除状态，请继续同步。")},
    // Answers and setup
    {"redirect_refused invalid_response", QT_TR_NOOP("服务器响应无法确认，已停止连接。")},
    {"not_configured invalid_configuration", QT_TR_NOOP("此版本尚未配置云端连接。")},
    {"busy", QT_TR_NOOP("操作正在进行中。")},
    // Exports
    {"exports_not_configured", QT_TR_NOOP("此服务器暂未开启成长记录导出。")},
    {"export_creation_paused", QT_TR_NOOP("暂时不能新建导出，已有任务仍可查询。")},
    {"invalid_export_scope", QT_TR_NOOP("请选择宝宝，并检查起止日期。")},
    {"export_empty", QT_TR_NOOP("所选范围没有本人已同步的记录。")},
    {"export_too_many_entries export_too_large", QT_TR_NOOP("所选记录超过本次导出上限，请缩小日期范围。")},
    {"export_quota_exceeded", QT_TR_NOOP("导出任务或空间已达上限，请先取消旧任务或稍后重试。")},
    {"export_action_pending", QT_TR_NOOP("还有创建或取消结果待确认，请先处理原任务。")},
    {"export_not_ready", QT_TR_NOOP("导出尚未就绪或已失效，请刷新任务状态。")},
    {"export_access_invalid", QT_TR_NOOP("下载授权已过期，请重试。")},
    {"export_cancelled", QT_TR_NOOP("已停止本次导出操作，原记录未删除。")},
    {"export_corrupt", QT_TR_NOOP("导出文件校验未通过，未打开分享，请重新下载。")},
    {"export_cleanup_failed", QT_TR_NOOP("临时导出文件清理未完成，请重新启动应用后重试。")},
    {"export_file_unavailable export_file_invalid export_temporarily_unavailable",
     QT_TR_NOOP("导出文件暂不可用，请稍后重试。")},
    // Writing help
    {"ai_unavailable", QT_TR_NOOP("此服务暂未开启日记润色，原稿不受影响。")},
    {"ai_consent_required", QT_TR_NOOP("请先确认本次内容处理及监护授权。")},
    {"ai_consent_changed", QT_TR_NOOP("服务商或处理说明已改变，请放弃本次请求后重新确认。")},
    {"ai_invalid_input", QT_TR_NOOP("请填写原文，本次最多可发送 12,000 字节。")},
    {"ai_task_active", QT_TR_NOOP("还有一项润色待处理，请返回对应日记确认或取消。")},
    {"ai_request_limit", QT_TR_NOOP("本次润色调用次数已达上限，原稿不受影响。")},
    {"ai_budget_limit", QT_TR_NOOP("润色服务的费用预算暂不可用，原稿不受影响。")},
    {"ai_budget_paused ai_budget_unreconciled ai_budget_configuration_changed ai_pricing_expired",
     QT_TR_NOOP("润色服务暂时停用，原稿不受影响。请稍后再试。")},
    {"ai_input_budget_exceeded", QT_TR_NOOP("这段文字超出本次润色的处理上限，请缩短原文后重试。")},
    {"ai_source_changed", QT_TR_NOOP("原稿已有修改，建议稿未覆盖它。请返回编辑器查看。")},
    {"ai_cancelled", QT_TR_NOOP("本次润色已停止，原稿未改动。")},
    {"ai_cleanup_required", QT_TR_NOOP("请先在润色页放弃待处理的建议稿，再丢弃草稿。")},
    {"ai_attribution_required", QT_TR_NOOP("这篇日记已有 AI 辅助记录，不能移除来源标识。请重新读取日记。")},
    {"invalid_ai_attribution", QT_TR_NOOP("AI 来源暂时无法核对，日记仍保留在本机。")},
    // Family and sharing
    {"family_action_pending", QT_TR_NOOP("上一项家庭操作尚待确认，请先处理原操作。")},
    {"journal_readers_required", QT_TR_NOOP("请至少选择一位家人，或改为仅自己。")},
    {"journal_readers_changed invalid_reader_ids", QT_TR_NOOP("家庭成员或权限已变化，请重新核对可见范围。")},
    {"sharing_scope_required", QT_TR_NOOP("这篇日记设有指定成员，请更新 App 后再编辑，原可见范围未改变。")},
    {"invalid_invitation", QT_TR_NOOP("邀请口令格式不正确，请核对完整口令。")},
    {"invite_region_mismatch", QT_TR_NOOP("邀请不属于当前云端环境，未发送口令。")},
    {"invitation_inactive", QT_TR_NOOP("邀请已使用、过期或撤销，请重新创建。")},
    {"already_a_member", QT_TR_NOOP("你已经加入这个家庭。")},
    {"family_exists", QT_TR_NOOP("这个宝宝已有家庭，请刷新家庭列表。")},
    {"owner_required", QT_TR_NOOP("需要家庭管理者权限，请刷新权限状态。")},
    {"transfer_or_close_required", QT_TR_NOOP("请先转移管理权，或确认关闭家庭。")},
    {"not_found", QT_TR_NOOP("内容已不可访问，或邀请已失效。")},
    // Community and journal photos
    {"invalid_community_profile", QT_TR_NOOP("请检查社区昵称，最多 40 个字。")},
    {"community_empty_post", QT_TR_NOOP("写下文字或添加影像后再发布。")},
    {"community_draft_unavailable", QT_TR_NOOP("草稿暂未保存，请检查此设备的存储空间后重试。")},
    {"community_draft_corrupt", QT_TR_NOOP("这份草稿未能完整读取，原内容仍保留。请重新读取或稍后重试。")},
    {"community_draft_conflict",
     QT_TR_NOOP("另一页面已更新这份草稿。当前输入仍在，请先保留文字再重新打开。")},
    {"community_publication_review_required",
     QT_TR_NOOP("服务数据已恢复，暂不能重发上次请求。请先在社区核对是否已经发布。")},
    {"community_media_invalid", QT_TR_NOOP("社区影像尚未就绪或已不可用，请重新选择。")},
    {"journal_photo_limit", QT_TR_NOOP("一篇日记最多添加 9 张照片。")},
    {"journal_photo_pending", QT_TR_NOOP("请先上传或移除待处理照片，再保存日记。")},
    {"community_media_limit", QT_TR_NOOP("最多选择 9 张照片和 1 段视频。")},
    {"community_media_size", QT_TR_NOOP("分享副本超过 64 MiB，请缩短视频或选择较小的文件。")},
    {"media_size_invalid", QT_TR_NOOP("文件过大，请选择较小的副本。")},
    {"media_integrity_failed", QT_TR_NOOP("影像校验未通过，请重试。")},
    {"community_post_too_long", QT_TR_NOOP("这条内容超过 2,000 个字，请缩短后再发布。")},
    {"community_empty_comment", QT_TR_NOOP("写下评论后再发送。")},
    {"community_comment_too_long", QT_TR_NOOP("评论超过 1,000 个字，请缩短后再发送。")},
    {"community_report_exists", QT_TR_NOOP("你已经举报过这条内容，我们会继续核查。")},
    {"community_cannot_block_self", QT_TR_NOOP("不能屏蔽自己的内容。")},
    {"community_comments_too_many", QT_TR_NOOP("评论较多，请稍后再查看。")},
    {"invalid_community_cursor", QT_TR_NOOP("社区列表已更新，请重新加载。")},
    // Care records
    {"invalid_care_record invalid_care_payload", QT_TR_NOOP("照护记录格式不完整，请检查后重试。")},
    {"care_binding_conflict",
     QT_TR_NOOP("本机照护空间已绑定另一个账号、服务或宝宝。为避免混合资料，本次没有上传或导入。")},
    {"care_consent_required", QT_TR_NOOP("请先在同步中心确认本机照护记录的宝宝归属。")},
    {"care_sync_busy", QT_TR_NOOP("照护记录正在同步，请稍后再核对。")},
    {"care_record_deleted", QT_TR_NOOP("这条云端记录已删除，本机副本保留且不会重新上传。")},
    {"care_import_conflict care_sleep_overlap",
     QT_TR_NOOP("本机已有需要核对的记录，请先保留并检查时间和内容。")},
    {"invalid_care_cursor", QT_TR_NOOP("照护记录列表已更新，请重新加载。")},
    {"stored_care_payload_invalid", QT_TR_NOOP("云端照护记录暂时无法读取，请联系支持。")},
    // Media and uploads
    {"media_corrupt", QT_TR_NOOP("影像校验未通过，请重新下载。")},
    {"media_processing_consent_required", QT_TR_NOOP("请先确认是否生成压缩处理副本，原视频会保留。")},
    {"video_preparation_unavailable", QT_TR_NOOP("此设备暂不支持上传前视频处理，原视频仍保存在本机。")},
    {"media_preparation_busy", QT_TR_NOOP("另一段视频正在处理，请稍后重试。")},
    {"media_preparation_timeout", QT_TR_NOOP("视频处理超时，原视频未修改，请稍后重试。")},
    {"video_size_invalid", QT_TR_NOOP("请选择 250 MB 以内的视频。")},
    {"video_duration_or_format_invalid", QT_TR_NOOP("请选择 3 分钟以内、未加密的可播放视频。")},
    {"video_sdr_required", QT_TR_NOOP("这段视频暂不支持处理，请另存普通 SDR 视频后重试。")},
    {"video_unsupported_tracks", QT_TR_NOOP("暂不支持这段视频的复杂轨道，原视频未修改。")},
    {"video_unsupported video_preparation_failed video_verification_failed",
     QT_TR_NOOP("未能生成完整的视频处理副本，不会上传原视频，请重新选择。")},
    {"media_storage_failed", QT_TR_NOOP("无法保存处理副本，请检查设备存储空间后重试。")},
    {"media_not_ready", QT_TR_NOOP("影像尚未处理完成，请稍后重试。")},
    {"media_unreadable", QT_TR_NOOP("影像暂时无法读取")},
    {"media_access_invalid", QT_TR_NOOP("影像访问已过期，请重新打开。")},
    {"media_cancelled", QT_TR_NOOP("已停止本次影像操作。")},
    {"media_cleanup_failed", QT_TR_NOOP("临时影像清理未完成，请重新启动应用后重试。")},
    {"media_disabled", QT_TR_NOOP("此服务器尚未开启影像存储。")},
    {"media_upload_pending", QT_TR_NOOP("照片或视频尚未就绪，整篇草稿已保留。")},
    {"journal_empty", QT_TR_NOOP("请写下文字，或添加照片、视频后再保存。")},
    {"media_cleanup_required", QT_TR_NOOP("还有影像上传任务，请先移除附件，再丢弃草稿。")},
    {"media_count_limit", QT_TR_NOOP("每篇日记最多 9 张照片和 1 段视频。")},
    {"media_preparation_interrupted", QT_TR_NOOP("副本准备中断，请移除此项后重新选择。")},
    {"media_file_changed", QT_TR_NOOP("上传副本校验失败，请移除此项后重新选择。")},
    {"media_in_use", QT_TR_NOOP("此影像已关联日记，不能作为暂存文件删除。")},
    {"media_upload_ended", QT_TR_NOOP("此次上传已过期或取消，请移除后重新选择。")},
    {"media_retry_limit", QT_TR_NOOP("处理重试次数已用完，请移除后重新选择。")},
    {"media_quota_exceeded", QT_TR_NOOP("云端影像空间不足，上传副本仍保留在本机。")},
    {"upload_paused", QT_TR_NOOP("上传已暂停，副本保留在本机。")},
    {"upload_busy", QT_TR_NOOP("此任务正在处理，请稍后继续。")},
    {"upload_wifi_required", QT_TR_NOOP("照片与视频已暂停，请连接非热点 Wi-Fi 后继续。")},
    {"upload_low_data", QT_TR_NOOP("已暂停影像上传，请关闭低数据模式后继续。")},
    {"upload_network_unknown", QT_TR_NOOP("暂时无法确认网络类型，影像未继续发送。")},
    {"upload_network_unverified", QT_TR_NOOP("当前 VPN 无法保证仅使用 Wi-Fi，影像上传已暂停。")},
    {"upload_network_unsupported", QT_TR_NOOP("此设备暂不支持受网络策略保护的影像上传。")},
    {"upload_mobile_confirmation_required", QT_TR_NOOP("本次移动网络上传尚未确认。")},
    {"upload_policy_storage_failed", QT_TR_NOOP("网络偏好未能保存或读取，影像上传已停止。")},
    {"upload_draft_unavailable", QT_TR_NOOP("原草稿暂不可用，上传已停止。")},
};

// Goes through the table from the top, and the first entry with the code wins; a second entry for
// the same code would never be shown. The translation is looked up at each call and not stored in
// the failure.
QString CloudFailure::message() const {
  // Each list is split and compared code by code. "read_only" is found as the second part of
  // "access_revoked read_only". A plain search within the string would go wrong: "rate_limited"
  // would already hit "email_rate_limited", which stands further up and says something else.
  for (const auto& [codes, text] : texts)
    if (QString(codes).split(' ').contains(code)) return AppText::translate(text);
  // Codes without an entry end here, among them the "server_error" that refusal() gives for an
  // unreadable answer. A code that is new at the service therefore still gets a sentence, only a
  // general one, until it has an entry above.
  return AppText::translate("操作未完成，请稍后重试。");
}
