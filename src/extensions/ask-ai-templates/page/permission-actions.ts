/*
 * Carries out what the user decides in the permission settings: revoking, forgetting, denying and
 * limiting. Decisions are written to the record store, and the first three are also told to
 * telemetry. Taking away a permission by revoking or denying also stops the answers still running
 * under it, which come from the shared list of runs.
 */
import { make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { TemplateRecordRef } from "../records.ts";
import { recordStoreInjectable } from "./record-store.ts";
import { answerRunsInjectable } from "./runs.ts";

/** The user's actions on the permissions of templates. */
export const permissionActionsInjectable = make("ask-ai-template-permission-actions", (di) => {
  const { find, change } = di.inject(recordStoreInjectable);
  const { findRunning } = di.inject(answerRunsInjectable);
  const uiOrigin = "permissions";

  const tell = (action: string, params: object) =>
    di.inject(tellTelemetryInjectionToken)({
      name: "ask-ai-templates",
      action,
      userInteraction: true,
      params: { ...params, uiOrigin },
    });

  const tellOf = (action: string, { extensionName, templateId, use }: TemplateRecordRef) =>
    tell(action, { extensionName, templateId, use });

  return {
    revoke: (ref: TemplateRecordRef) => {
      tellOf("revoke", ref);
      // Read before the change, because the denial takes over the text of the approval that the
      // change removes. Without an approval no new denial is written.
      const { approval } = find(ref);
      change(ref, {
        approval: undefined,
        ...(approval && { denial: { text: approval.text, deniedAt: Date.now() } }),
      });

      if (ref.use === "answer") {
        for (const { stop } of findRunning(ref.extensionName, ref.templateId)) {
          stop();
        }
      }
    },

    forget: (ref: TemplateRecordRef) => {
      tellOf("forget", ref);
      // With neither left, the template counts as not approved again. Caps and use counts stay,
      // and running answers go on.
      change(ref, { approval: undefined, denial: undefined });
    },

    /** With the texts that the templates would have approved. */
    denyAll: (entries: readonly { readonly ref: TemplateRecordRef; readonly text: string }[]) => {
      const [first] = entries;

      if (!first) {
        return;
      }

      // The first entry names the extension for telemetry and for stopping, so the entries must
      // all belong to one extension.
      const { extensionName } = first.ref;
      tell("deny-all", { extensionName });

      for (const { ref, text } of entries) {
        change(ref, { approval: undefined, denial: { text, deniedAt: Date.now() } });
      }

      for (const { stop } of findRunning(extensionName)) {
        stop();
      }
    },

    setDailyCap: (ref: TemplateRecordRef, dailyCap: number | null) => change(ref, { dailyCap }),

    setDurationCap: (ref: TemplateRecordRef, durationCapMs: number | null) =>
      change(ref, { durationCapMs }),
  };
});
