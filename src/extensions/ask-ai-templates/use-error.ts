/**
 * Carries a refusal or failure to the caller as an error: code can branch on `reason`, while the
 * message is there to be read.
 */
type AskAiTemplateUseReason =
  | "unavailable"
  | "not-allowed"
  | "cancelled"
  | "daily-cap-reached"
  | "busy"
  | "no-ai-tool"
  | "tool-cannot-answer"
  | "timed-out"
  | "failed"
  | "invalid-answer";

/** Why an extension gets no answer, or no command. */
export class AskAiTemplateUseError extends Error {
  override readonly name = "AskAiTemplateUseError";
  readonly reason: AskAiTemplateUseReason;

  constructor(reason: AskAiTemplateUseReason, message: string) {
    super(message);
    this.reason = reason;
  }
}
