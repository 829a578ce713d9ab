import { computed, type IObservableValue, observable, runInAction } from "mobx";
import { getAskAiConversationId } from "#assistant/ask-ai-functions/contracts.ts";
import { askAiConversationsInjectionToken } from "#core/ask-ai/contracts.ts";
import type { AskAiTemplateValues } from "#core/ask-ai-templates/contracts.ts";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectable, make } from "#core/container/injectable.ts";

export type EndOfRun =
  | "answered"
  | "cancelled"
  | "timed-out"
  | "failed"
  /** The user has not let it run. */
  | "denied"
  | "not-approved";

/** One answer in the background. */
export type AnswerRun = {
  readonly id: string;
  readonly extensionName: string;
  readonly templateId: string;
  readonly title: string;
  readonly values: AskAiTemplateValues;
  /** What the AI tool was asked, and how the user reads that. */
  readonly prompt: string;
  readonly asked: string;
  readonly directory: string;
  readonly scopeIds: ScopeIds;
  readonly startedAt: number;
  /** What has been answered so far. */
  readonly output: IObservableValue<string>;
  /** Nothing while it runs. */
  readonly ended: IObservableValue<EndOfRun | undefined>;
  readonly stop: () => void;
};

/** How many that have ended are kept for the user to read. */
const longestHistory = 50;

/** The answers of this window, the latest first. */
export const answerRunsInjectable = make("ask-ai-background-processes", () => {
  const all = observable.array<AnswerRun>([], { deep: false });

  return {
    all: all as readonly AnswerRun[],
    add: (run: AnswerRun) =>
      runInAction(() => {
        all.unshift(run);

        for (const old of all.slice(longestHistory)) {
          if (old.ended.get()) {
            all.remove(old);
          }
        }
      }),
    end: (run: AnswerRun, reason: EndOfRun) => runInAction(() => run.ended.set(reason)),
    findRunning: (extensionName: string, templateId?: string) =>
      all.filter(
        (run) =>
          run.ended.get() === undefined &&
          run.extensionName === extensionName &&
          (templateId === undefined || run.templateId === templateId),
      ),
  };
});

/** While an answer is on its way, its tool may call the functions of the extension that has asked. */
export const conversationsOfAnswersInjectable = getInjectable({
  id: "ask-ai-conversations-of-answers",
  injectionToken: askAiConversationsInjectionToken,
  instantiate: (di) => {
    const { all } = di.inject(answerRunsInjectable);
    const getPredictableId = di.inject(getPredictableIdInjectionToken);

    return computed(() =>
      all
        .filter(({ ended }) => ended.get() === undefined)
        .map(({ directory, scopeIds }) => ({
          id: getAskAiConversationId(getPredictableId, directory),
          directory,
          scopeIds,
        })),
    );
  },
});
