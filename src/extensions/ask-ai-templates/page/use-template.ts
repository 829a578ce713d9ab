/*
 * Takes a template from an extension's request to a counted use with a ready command. The order
 * matters: ownership and use are checked first, then the AI tool and its command, then the user's
 * approval, and last the daily cap. Nothing is counted unless these pass. A missing or unfit tool
 * comes back as a result, whereas refusals are thrown. Callers supply how a command is built and
 * may hook into refusal and beginning.
 */
import type { AskAiUse } from "#core/ask-ai/contracts.ts";
import { askAiFunctionOwnerInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import {
  type AskAiTemplateRecord,
  type AskAiTemplateValues,
  askAiTemplateDeclarationInjectionToken,
} from "#core/ask-ai-templates/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import {
  effectiveAiToolDisplayNameInjectionToken,
  effectiveAiToolKindInjectionToken,
  noAiToolKind,
} from "#workspace/ai-tools/contracts.ts";
import { fillIn, getPrompt } from "../prompts.ts";
import { getUsesOfLastDay, type TemplateRecord } from "../records.ts";
import { AskAiTemplateUseError } from "../use-error.ts";
import { approvalsInjectable } from "./approvals.ts";
import { recordStoreInjectable } from "./record-store.ts";

type TemplateRequest = AskAiTemplateRecord & { readonly values: AskAiTemplateValues };

export type TemplateUse = {
  readonly extensionName: string;
  readonly aiToolKind: string;
  readonly prompt: string;
  readonly command: string;
  readonly record: TemplateRecord;
};

type Options = {
  readonly request: TemplateRequest;
  readonly use: AskAiUse;
  readonly promptSuffix?: string;
  /** An empty command says that the AI tool can't do this. */
  readonly buildCommand: (prompt: string) => Promise<string | undefined>;
  /** May fail a use before the user is asked, and once more as it begins. */
  readonly refuseEarly?: (extensionName: string) => void;
  readonly onRefused?: (reason: "denied" | "not-approved", extensionName: string) => void;
  /** Called in the same moment in which the use is counted. */
  readonly onBegin?: (use: TemplateUse) => void;
  readonly signal?: AbortSignal | undefined;
};

/**
 * Arrays are equal only by identity, so scope ids are compared as text: ["a", "b"] becomes "a:b".
 */
const joinScopes = (scopeIds: readonly string[]) => scopeIds.join(":");

/** Lets an extension use one of its templates, if the user does. */
export const useTemplateInjectable = make("use-ask-ai-template", (di) => {
  const { approve } = di.inject(approvalsInjectable);
  const records = di.inject(recordStoreInjectable);

  const expectOwner = ({ template, scopeIds }: TemplateRequest): string => {
    const owner = di.injectMany(askAiFunctionOwnerInjectionToken)[0]?.(scopeIds);
    // The template must be the very object that was declared, under the same scopes. A copy with
    // the same id is refused.
    const isDeclared = di
      .injectMany(askAiTemplateDeclarationInjectionToken)
      .some(
        (declared) =>
          declared.template === template && joinScopes(declared.scopeIds) === joinScopes(scopeIds),
      );

    if (!owner || !isDeclared) {
      throw new AskAiTemplateUseError(
        "not-allowed",
        `Only the extension declaring the template "${template.id}" may use it.`,
      );
    }

    return owner.name;
  };

  return async ({
    request,
    use,
    promptSuffix = "",
    buildCommand,
    refuseEarly = () => {},
    onRefused,
    onBegin,
    signal,
  }: Options): Promise<
    | { readonly noAiTool: true; readonly extensionName: string }
    | { readonly cannotRun: true; readonly extensionName: string; readonly aiToolKind: string }
    | TemplateUse
  > => {
    const { template, values } = request;

    if (di.inject(extensionInstallationIsBlockedInjectionToken)) {
      throw new AskAiTemplateUseError("unavailable", "Extensions are off in this run of Ostrel.");
    }

    const extensionName = expectOwner(request);

    if (template.use !== use) {
      throw new AskAiTemplateUseError(
        "not-allowed",
        `The template "${template.id}" is declared for the use "${template.use}", not "${use}".`,
      );
    }

    const aiToolKind = (await di.inject(effectiveAiToolKindInjectionToken)).get();

    if (aiToolKind === noAiToolKind) {
      // Returned before anything is asked or counted, so the user isn't bothered for a tool that
      // isn't there.
      return { noAiTool: true, extensionName };
    }

    refuseEarly(extensionName);
    const prompt = `${getPrompt(template, values, di.inject(getRandomIdInjectionToken)())}${promptSuffix}`;
    // Built before the user is asked, since an approval would be of no use if the tool can't run
    // the prompt.
    const command = await buildCommand(prompt);

    if (!command) {
      return { cannotRun: true, extensionName, aiToolKind };
    }

    // The approval gets the filled-in template as its prompt, without the suffix that the command
    // carries.
    const outcome = await approve(
      {
        extensionName,
        toolName: (await di.inject(effectiveAiToolDisplayNameInjectionToken)).get() ?? "AI",
        title: template.title,
        template: template.template,
        schema: template.schema,
        prompt: fillIn(template, values),
        use,
      },
      template.id,
      () => refuseEarly(extensionName),
    );

    // A cancelled question is passed on as "not-approved", so callers can tell it from a real
    // denial. Both end in the same error code.
    if (outcome === "denied" || outcome === "cancelled") {
      onRefused?.(outcome === "denied" ? "denied" : "not-approved", extensionName);

      throw new AskAiTemplateUseError(
        "not-allowed",
        outcome === "denied"
          ? `The user denied the template "${template.id}" of ${extensionName}.`
          : `The user has not approved the template "${template.id}" of ${extensionName} yet.`,
      );
    }

    // The signal may have fired during the wait. It is checked before the counting, so a use given
    // up doesn't take from the daily cap.
    if (signal?.aborted) {
      throw new AskAiTemplateUseError(
        "cancelled",
        "The use was given up while the user was asked.",
      );
    }

    // Others may have waited for the same answer. From here to the end nothing comes in between.
    refuseEarly(extensionName);
    const ref = { extensionName, templateId: template.id, title: template.title, use };
    // Read only now, after the last wait, so that uses counted meanwhile are included. An await
    // between here and the change would let two uses pass on the same count.
    const record = records.find(ref);
    const now = Date.now();
    const usedAt = getUsesOfLastDay(record, now);

    // The cap holds for answers alone. With a cap of 2 and one use in the last day this passes and
    // makes it two; the next is refused until an older use drops out of the last day.
    if (use === "answer" && record.dailyCap !== null && usedAt.length >= record.dailyCap) {
      di.inject(tellTelemetryInjectionToken)({
        name: "ask-ai-templates",
        action: "capped",
        userInteraction: false,
        params: { extensionName, templateId: template.id, use, aiToolKind },
      });

      throw new AskAiTemplateUseError(
        "daily-cap-reached",
        `The template "${template.id}" was used ${record.dailyCap === 1 ? "once" : `${record.dailyCap} times`} in the last 24 hours.`,
      );
    }

    // Only the uses of the last day are written back, so older ones don't pile up, while the total
    // keeps counting.
    records.change(ref, { usedAt: [...usedAt, now], totalUses: record.totalUses + 1 });
    // The record is read again, so that it already includes this use.
    const begun = { extensionName, aiToolKind, prompt, command, record: records.find(ref) };
    onBegin?.(begun);

    return begun;
  };
});
