/*
 * Tells whether the user's AI tool can be used for background answers or in a terminal, and if
 * not, why. Both uses share `findAvailability`, which awaits the tool's kind and command and then
 * derives the state from them. Each use is offered as a reactive value and as a one-time question.
 */
import { computed, type IComputedValue } from "mobx";
import {
  type AskAiAvailability,
  type AskAiUse,
  askAiAvailabilityInjectionToken,
  askAiAvailabilityReactiveInjectionToken,
} from "#core/ask-ai/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import {
  effectiveAiToolKindInjectionToken,
  noAiToolKind,
  selectedAiToolCommandInjectionToken,
  selectedAiToolHeadlessCommandInjectionToken,
} from "#workspace/ai-tools/contracts.ts";

/**
 * What differs between the uses: where the command comes from, and the reason given when there is
 * none.
 */
const ofUse = {
  answer: {
    commandToken: selectedAiToolHeadlessCommandInjectionToken,
    withoutCommand: "no-answer-command",
  },
  terminal: {
    commandToken: selectedAiToolCommandInjectionToken,
    withoutCommand: "no-terminal-command",
  },
} as const;

/** Known once the user's choice of a tool has been read. */
const findAvailability = async (
  di: Di,
  use: AskAiUse,
): Promise<IComputedValue<AskAiAvailability>> => {
  const { commandToken, withoutCommand } = ofUse[use];
  const kind = await di.inject(effectiveAiToolKindInjectionToken);
  const command = await di.inject(commandToken);

  // The order decides which reason is given. A selected tool without a headless command gives
  // "no-answer-command", but with no tool selected it is "no-ai-tool", whatever the command.
  return computed(() => {
    if (di.inject(extensionInstallationIsBlockedInjectionToken)) {
      return "unavailable";
    }

    if (kind.get() === noAiToolKind) {
      return "no-ai-tool";
    }

    return command.get() ? "available" : withoutCommand;
  });
};

const getAvailabilityBunch = (use: AskAiUse) =>
  getInjectableBunch({
    reactive: getInjectable({
      id: `ask-ai-availability-reactive-${use}`,
      injectionToken: askAiAvailabilityReactiveInjectionToken.for(use),
      instantiate: (di) => {
        const { value } = asyncComputed({
          getValueFromObservedPromise: () => findAvailability(di, use),
        });

        // Reads "unavailable" until the tool has been looked up.
        return computed(() => value.get()?.get() ?? "unavailable");
      },
    }),
    once: getInjectable({
      id: `ask-ai-availability-${use}`,
      injectionToken: askAiAvailabilityInjectionToken.for(use),
      // Waits for the lookup and gives the state at that moment; later changes do not reach the
      // caller.
      instantiate: (di) => async () => (await findAvailability(di, use)).get(),
    }),
  });

export const availabilityOfAnswers = getAvailabilityBunch("answer");
export const availabilityOfTerminals = getAvailabilityBunch("terminal");
