/*
 * Keeps the user's AI tool settings as persisted MobX boxes, with a start value and a check of the
 * value for each. Code that needs a loaded setting awaits `promise()`, which gives the box to read
 * or set. The custom command is also offered as a synchronous template that can be read before
 * loading is done.
 */
import { computed, observable, runInAction } from "mobx";
import { orvexLlmCommandTemplateInjectionToken } from "#core/ai-chat/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { isBoolean, isString } from "#core/utilities/values/guards.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  aiToolsOpenExternallyInjectionToken,
  noAiToolKind,
} from "#workspace/ai-tools/contracts.ts";

// What the user has set about his AI tools

export const aiToolChoiceInjectable = make("ai-tool-choice", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tools", "selected-kind"],
    observable.box<string | undefined>(undefined, { deep: false }),
    (kind) => kind === undefined || isString(kind),
    // Else the first tool that the user has would be used, also where he wants none.
    (choice) => runInAction(() => choice.set(noAiToolKind)),
  ),
);

/**
 * An empty command means that none is set.
 */
export const customAiToolCommandInjectable = make("custom-ai-tool-command", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tools", "custom-command"],
    observable.box("", { deep: false }),
    isString,
  ),
);

export const orvexLlmCommandTemplateInjectable = provide(
  orvexLlmCommandTemplateInjectionToken,
  (di) => {
    const command = di.inject(customAiToolCommandInjectable);

    // While there is no current box, the result is `""`, the same as for no command. Once there is
    // one, changes of the command come through.
    return computed(() => command.reactive.current()?.get() ?? "");
  },
);

export const externalTerminalCommandInjectable = make("external-terminal-command", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tools", "external-terminal-command"],
    observable.box("", { deep: false }),
    isString,
  ),
);

export const openingExternallyInjectable = make("opening-ai-tools-externally", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tools", "open-externally"],
    observable.box(false, { deep: false }),
    isBoolean,
  ),
);

export const aiToolsOpenExternallyInjectable = provide(aiToolsOpenExternallyInjectionToken, (di) =>
  di.inject(openingExternallyInjectable).promise(),
);
