/*
 * Decides from the journal of the previous run which extensions must wait. A known culprit is
 * turned off. Suspects among which it is still to be found are held back and let go in steps.
 * Installers ask `holdsBack`, which answers after the verdict is in, and keeps their `retry` for
 * the step that lets them go. When a step ends with none held back, the search is over and the
 * reporter hears that no culprit was found.
 */
import { make } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { take } from "#core/utilities/collections/maps.ts";
import { activityJournalInjectable, type Diagnosis } from "./activity-journal.ts";
import { findExtensionStoreInjectable } from "./installations.ts";
import { extensionInjectable } from "./manifest.ts";
import { misbehaviourReporterInjectable, misdeeds } from "./report-misbehaviour.tsx";
import { continueSearch, type Finder, getVerdict, type Misbehaviour } from "./verdict.ts";

const longestStep = 30_000;

/** Turns an extension off until the user lets it try again, and tells him. */
export const turnOffMisbehavingExtensionInjectable = make(
  "turn-off-misbehaving-extension",
  (di) => {
    const reporter = di.inject(misbehaviourReporterInjectable);
    const logger = di.inject(prefixedLoggerInjectable, "MISBEHAVING-EXTENSIONS");

    return async (
      packageJsonPath: string,
      misbehaviour: Misbehaviour,
      foundBy: Finder,
      steps: number,
    ): Promise<void> => {
      const extension = await di.inject(extensionInjectable, packageJsonPath);

      if (!extension.isOk) {
        return;
      }

      // This comes before the store is asked, so the report does not depend on whether turning off
      // succeeds.
      reporter.found(extension.value, misbehaviour, foundBy, steps);

      try {
        const store = await di.inject(findExtensionStoreInjectable)(packageJsonPath);
        await store?.turnOff(packageJsonPath, `It ${misdeeds[misbehaviour]}.`);
      } catch (error) {
        logger.error(`could not turn off "${extension.value.id}"`, error);
      }
    };
  },
);

export const verdictOnPreviousRunInjectable = make("verdict-on-previous-run", async (di) =>
  getVerdict(await di.inject(activityJournalInjectable).ofPreviousRun()),
);

/** Keeps an extension from loading that took this window down, and those among which it has to be looked for. */
export const misbehavingExtensionGuardInjectable = make("misbehaving-extension-guard", (di) => {
  const journal = di.inject(activityJournalInjectable);
  const reporter = di.inject(misbehaviourReporterInjectable);
  const turnOff = di.inject(turnOffMisbehavingExtensionInjectable);
  const logger = di.inject(prefixedLoggerInjectable, "MISBEHAVING-EXTENSIONS");
  const delay = di.inject(delayInjectionToken);
  const culprits = new Set<string>();
  // The value stays undefined until an installation of the extension has asked, and is its `retry`
  // from then on.
  const heldBack = new Map<string, (() => unknown) | undefined>();

  const waitForStep = async ({ letsLoad }: Diagnosis) => {
    const timeout = new AbortController();
    const settling = journal.whenSettled(letsLoad);
    const outcome = await Promise.race([
      settling.then(() => "survived" as const),
      delay(longestStep, timeout.signal).then(() => "timed-out" as const),
    ]);
    // Whichever wins the race, both the timer and the wait for the journal are given up, so they
    // do not pile up over the steps. The outcome goes to the reporter, and the search goes on
    // either way.
    timeout.abort();
    settling.cancel();

    return outcome;
  };

  const search = async (first: Diagnosis) => {
    let diagnosis = first;

    while (true) {
      reporter.searchStep(diagnosis, await waitForStep(diagnosis));

      if (diagnosis.heldBack.length === 0) {
        journal.diagnose(undefined);
        reporter.notFound({ steps: diagnosis.step });

        return;
      }

      diagnosis = continueSearch(diagnosis);
      // This is written before anything is let go. If one of these extensions takes the window
      // down, the journal already holds the step that it was in.
      journal.diagnose(diagnosis);

      for (const packageJsonPath of diagnosis.letsLoad) {
        take(heldBack, packageJsonPath)?.();
      }
    }
  };

  const start = async () => {
    const verdict = await di.inject(verdictOnPreviousRunInjectable);

    if (verdict.kind === "culprit") {
      const { packageJsonPath, misbehaviour, foundBy, steps } = verdict;
      culprits.add(packageJsonPath);
      await turnOff(packageJsonPath, misbehaviour, foundBy, steps);
    } else if (verdict.kind === "search") {
      for (const packageJsonPath of verdict.diagnosis.heldBack) {
        heldBack.set(packageJsonPath, undefined);
      }

      journal.diagnose(verdict.diagnosis);
      // The search is not awaited, because `holdsBack` waits for `start`: installations would
      // otherwise get no answer until the whole search was over.
      search(verdict.diagnosis).catch((error: unknown) => logger.error("the search failed", error));
    } else if (verdict.kind === "too-many-to-search") {
      reporter.notFound({ suspects: verdict.suspects });
    }
  };

  const starting = start();

  return {
    /** `retry` installs it once it is let go. */
    holdsBack: async (packageJsonPath: string, retry: () => unknown): Promise<boolean> => {
      await starting;

      // `delete` tells whether the path was there, so a culprit is held back once. A later attempt
      // in this window, as when the user lets it try again, goes through.
      if (culprits.delete(packageJsonPath)) {
        return true;
      }

      if (heldBack.has(packageJsonPath)) {
        heldBack.set(packageJsonPath, retry);

        return true;
      }

      return false;
    },
  };
});
