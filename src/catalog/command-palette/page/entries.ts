import { computed, observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  commandInjectionToken,
  commandPaletteEntriesReactiveInjectionToken,
} from "../contracts.ts";

const maxRecentCommands = 5;

/** The ids of the commands that the user ran last, the latest first. */
export const recentCommandsInjectable = make("recent-commands", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["command-palette", "recent"],
    observable.array<string>([], { deep: false }),
  ),
);

export const runCommandInjectable = make("run-command", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const recent = di.inject(recentCommandsInjectable);
  const tellTelemetry = di.inject(tellTelemetryInjectionToken);

  return async (id: string, run: () => unknown) => {
    const ids = await recent.promise();
    runInAction(() =>
      ids.replace([id, ...ids.filter((other) => other !== id)].slice(0, maxRecentCommands)),
    );

    tellTelemetry({
      name: "command-palette",
      action: "run-command",
      userInteraction: true,
      params: { id },
    });

    try {
      await run();
    } catch (error) {
      logError(`[COMMAND-PALETTE]: the command "${id}" failed`, error);
    }
  };
});

export const commandPaletteEntriesReactiveInjectable = provide(
  commandPaletteEntriesReactiveInjectionToken,
  (di) => {
    const commands = di.inject(computedInjectManyWithMetaInjectionToken)(commandInjectionToken);
    const recent = di.inject(recentCommandsInjectable);
    const runCommand = di.inject(runCommandInjectable);

    return computed(() => {
      const recentIds = [...(recent.reactive.current() ?? [])];
      const rankOf = (id: string) => recentIds.indexOf(id) + 1 || maxRecentCommands + 1;

      return commands
        .get()
        .filter(({ instance }) => isVisible(instance))
        .map(({ instance: { title, run }, meta: { id } }) => ({
          id,
          title,
          run: () => runCommand(id, run),
        }))
        .toSorted(
          (one, other) => rankOf(one.id) - rankOf(other.id) || one.title.localeCompare(other.title),
        );
    });
  },
);
