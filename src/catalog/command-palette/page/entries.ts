/*
 * Builds the palette's entries and runs them, with a persisted list of recent ids as the state
 * between both. Commands and entries of other sources go through the same runner, which records
 * the id before it runs anything. The computed lists read those ids for their order, so running an
 * entry moves it up.
 */
import { sortBy } from "es-toolkit";
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  commandInjectionToken,
  commandPaletteEntriesReactiveInjectionToken,
  type PaletteEntry,
  paletteSourceInjectionToken,
} from "../contracts.ts";

const maxRecentCommands = 5;

/** The ids of the commands that the user ran last, the latest first. */
export const recentCommandsInjectable = make("recent-commands", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["command-palette", "recent"],
    observable.array<string>([], { deep: false }),
  ),
);

/**
 * The returned function reads the observable ids on each call, so a computed that calls it is
 * updated when they change. Until the stored ids are there, it keeps the given order.
 */
export const latestFirstInjectable = make("latest-commands-first", (di) => {
  const recent = di.inject(recentCommandsInjectable);

  return <Entry extends { readonly id: string }>(entries: readonly Entry[]): readonly Entry[] => {
    const recentIds = [...(recent.reactive.current() ?? [])];

    // Ranks are 1 to 5 for recent ids and 6 for others: with recent ids [b, a], the entries a, b,
    // c get 2, 1 and 6 and come out as b, a, c. Equal ranks keep their given order, which callers
    // rely on.
    return sortBy(entries, [({ id }) => recentIds.indexOf(id) + 1 || maxRecentCommands + 1]);
  };
});

export const runCommandInjectable = make("run-command", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const recent = di.inject(recentCommandsInjectable);
  const tellTelemetry = di.inject(tellTelemetryInjectionToken);

  return async (id: string, run: () => unknown) => {
    // Waits for the stored list, so that a command run early adds to it instead of being
    // overwritten. Running c with [a, b, c] gives [c, a, b]; a sixth id pushes out the oldest.
    const ids = await recent.promise();
    runInAction(() =>
      ids.replace([id, ...ids.filter((other) => other !== id)].slice(0, maxRecentCommands)),
    );

    tellTelemetry({
      name: "command-palette",
      action: "run-command",
      userInteraction: true,
      // What follows may name something of the user's.
      params: { id: id.replace(/:.*/s, "") },
    });

    // The await inside catches rejected promises as well as plain throws, so callers never see a
    // failure of the command.
    try {
      await run();
    } catch (error) {
      logError(`[COMMAND-PALETTE]: the command "${id}" failed`, error);
      // Notifications are optional here: with none registered, the error is only logged.
      const [showError] = di.injectMany(showErrorNotificationInjectionToken);
      showError?.(`The command failed: ${getMessageOfError(error)}`);
    }
  };
});

export const commandPaletteEntriesReactiveInjectable = provide(
  commandPaletteEntriesReactiveInjectionToken,
  (di) => {
    const commands = di.inject(computedInjectManyWithMetaInjectionToken)(commandInjectionToken);
    const runCommand = di.inject(runCommandInjectable);
    const latestFirst = di.inject(latestFirstInjectable);

    // Sorting by title comes before latestFirst, so commands that were not run lately stay
    // alphabetical.
    return computed(() =>
      latestFirst(
        commands
          .get()
          .filter(({ instance }) => isVisible(instance))
          .map(({ instance: { title, keys, run }, meta: { id } }) => ({
            id,
            // Extensions may forget it, and would take the whole palette along.
            title: title ?? id,
            keys,
            run: () => runCommand(id, run),
          }))
          .toSorted((one, other) => one.title.localeCompare(other.title)),
      ),
    );
  },
);

/** All that the palette offers as it opens: what was used last, then what is about the user's place, then commands. */
export const getPaletteEntriesInjectable = make("get-palette-entries", (di) => {
  const commands = di.inject(commandPaletteEntriesReactiveInjectionToken);
  const latestFirst = di.inject(latestFirstInjectable);
  const runCommand = di.inject(runCommandInjectable);

  return (): IComputedValue<readonly PaletteEntry[]> => {
    // Sources are asked once per opening, outside the computed; only their reactive results are
    // read again later.
    const sources = orderByOrderNumber(di.injectMany(paletteSourceInjectionToken)).map((source) =>
      source.getEntries(),
    );

    // Only entries of sources are wrapped here. Commands already come with the runner, and a
    // second wrapping would report each run twice.
    return computed(() =>
      latestFirst([
        ...sources
          .flatMap((entries) => entries.get())
          .map((entry) => ({ ...entry, run: () => runCommand(entry.id, entry.run) })),
        ...commands.get(),
      ]),
    );
  };
});
