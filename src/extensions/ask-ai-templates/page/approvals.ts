/*
 * Decides whether a template may be used, from the stored record if that settles it and otherwise
 * by asking the user. `approve` looks at the record first, while `ask` goes straight to the
 * question; both wait for the store to load and share the open questions. Full approvals and
 * denials are written back, so that later uses find them.
 */
import { make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { getApprovalText } from "../prompts.ts";
import { getRecordKey } from "../records.ts";
import { type ApprovalRequest, openApprovalModalInjectable } from "./approval-dialog.tsx";
import { recordStoreInjectable } from "./record-store.ts";

type ApprovalOutcome = "approved" | "approved-once" | "denied" | "cancelled";

const outcomes = {
  approve: "approved",
  "approve-once": "approved-once",
  deny: "denied",
  cancel: "cancelled",
} as const;

/**
 * The text that a decision is tied to. It covers template and schema but not the filled-in prompt,
 * so other values leave a decision valid while a changed template or schema does not.
 */
const getText = ({ template, schema }: ApprovalRequest) =>
  getApprovalText({ template, ...(schema && { schema }) } as Parameters<typeof getApprovalText>[0]);

/** Asks the user about templates, one question about each at a time. */
export const approvalsInjectable = make("ask-ai-template-approvals", (di) => {
  const { untilLoaded, find, change } = di.inject(recordStoreInjectable);
  // Questions still on screen, by record key. A second request for the same key joins the first
  // instead of opening another modal.
  const openQuestions = new Map<string, Promise<ApprovalOutcome>>();

  const toRef = ({ extensionName, title, use }: ApprovalRequest, templateId: string) => ({
    extensionName,
    templateId,
    title,
    use,
  });

  const askNow = async (
    request: ApprovalRequest,
    templateId: string,
    uiOrigin: string,
  ): Promise<ApprovalOutcome> => {
    const ref = toRef(request, templateId);
    const answer = await di.inject(openApprovalModalInjectable)(request);
    // A modal that gives no answer counts as cancelled.
    const outcome = outcomes[answer ?? "cancel"];
    const text = getText(request);

    di.inject(tellTelemetryInjectionToken)({
      name: "ask-ai-templates",
      action: outcome,
      userInteraction: true,
      params: { extensionName: ref.extensionName, templateId, use: ref.use, uiOrigin },
    });

    // Each decision clears its opposite, so a record does not hold both. "approved-once" and
    // "cancelled" change nothing in the store.
    if (outcome === "approved") {
      change(ref, {
        title: ref.title,
        approval: { text, approvedAt: Date.now() },
        denial: undefined,
      });
    } else if (outcome === "denied") {
      change(ref, {
        title: ref.title,
        approval: undefined,
        denial: { text, deniedAt: Date.now() },
      });
    }

    return outcome;
  };

  /** Asks, or waits for the answer that the user is about to give. Both begin at once. */
  const askOrJoin = (request: ApprovalRequest, templateId: string, uiOrigin: string) => {
    const key = getRecordKey(toRef(request, templateId));
    const asked = openQuestions.get(key);

    if (asked) {
      return { asking: asked, isJoined: true };
    }

    // The entry is deleted before the shared promise settles, so a joined caller that tries again
    // does not find the finished question.
    const asking = askNow(request, templateId, uiOrigin).finally(() => openQuestions.delete(key));
    openQuestions.set(key, asking);

    return { asking, isJoined: false };
  };

  /** Asks whatever has been decided before. */
  const ask = async (request: ApprovalRequest, templateId: string): Promise<ApprovalOutcome> => {
    await untilLoaded();

    return askOrJoin(request, templateId, "permissions").asking;
  };

  // Calls itself again after a joined question. Suppose two uses wait on one modal: after
  // "approve" the second finds the stored text and passes, after "approve-once" it finds nothing
  // and asks for itself, and after "cancel" both are cancelled.
  const approve = async (
    request: ApprovalRequest,
    templateId: string,
    /** May fail what has become pointless while another use was asked about. */
    checkBeforeAsking: () => void = () => {},
  ): Promise<ApprovalOutcome> => {
    await untilLoaded();
    const ref = toRef(request, templateId);
    const text = getText(request);
    const { approval, denial } = find(ref);

    if (approval?.text === text) {
      return "approved";
    }

    if (denial?.text === text) {
      return "denied";
    }

    // Throwing here keeps the modal from opening. It runs again on each new round, as things may
    // have changed during the wait.
    checkBeforeAsking();
    const { asking, isJoined } = askOrJoin(request, templateId, "template-use");
    const outcome = await asking;

    // The question was about another use. Its answer counts for this one only when it is kept.
    return isJoined && outcome !== "cancelled"
      ? approve(request, templateId, checkBeforeAsking)
      : outcome;
  };

  return { approve, ask };
});
