import { observable, runInAction, when } from "mobx";
import { z } from "zod";
import { gracefulApplicationCloseSignalInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { pageBeforeWentDownInjectionToken } from "#core/failures/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { isErrnoException, kindOfError } from "#core/utilities/errors/errors.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { subWindowStorageKeySegmentsInjectionToken } from "#shell/sub-windows/contracts.ts";
import { readFileAtomicallyInjectable } from "#storage/file-system/contracts.ts";
import {
  type JournalToWrite,
  writeJournalInjectable,
  writeJournalSyncInjectable,
} from "../activity-journal.ts";

/** A step of the search for the one among several extensions that takes the window down. */
export type Diagnosis = {
  /** Not loaded yet. */
  readonly heldBack: readonly string[];
  /** Loaded in this step. */
  readonly letsLoad: readonly string[];
  readonly step: number;
  readonly steps: number;
};

const journalForm = z.object({
  endedCleanly: z.boolean(),
  writtenAt: z.number().default(0),
  /** What is busy, in the order in which it began. */
  activity: z.array(
    z.object({ packageJsonPath: z.string(), phase: z.enum(["loading", "running", "loaded"]) }),
  ),
  diagnosis: z
    .object({
      heldBack: z.array(z.string()).readonly(),
      letsLoad: z.array(z.string()).readonly(),
      step: z.number(),
      steps: z.number(),
    })
    .optional(),
  /** The extension that left the window showing nothing. */
  blankedBy: z.string().optional(),
  /** Ran when a page before this one ended and nobody saw why. They have not loaded since. */
  suspects: z.array(z.string()).readonly().default([]),
});

/** The doings of the extensions of a window, as they stand on the disk should the window go down. */
export type Journal = Readonly<z.infer<typeof journalForm>>;

type Phase = Journal["activity"][number]["phase"];

const maximumAge = 24 * 60 * 60 * 1_000;

/** An extension that has loaded may still take the window down for so long. */
const gracePeriod = 10_000;

const emptyJournal: Journal = { endedCleanly: false, writtenAt: 0, activity: [], suspects: [] };

const readJournal = (text: Result<string>): Journal => {
  const parsed = text.isOk ? json.parse(text.value) : text;
  const journal = parsed.isOk ? journalForm.safeParse(parsed.value) : undefined;

  return journal?.data ?? emptyJournal;
};

/** What of the journal tells why the window went down, if it did. */
export const interpretJournal = (journal: Journal, windowWentDown: boolean): Journal => {
  if (Date.now() - journal.writtenAt > maximumAge) {
    return emptyJournal;
  }

  if (journal.endedCleanly) {
    return { ...journal, activity: [] };
  }

  if (windowWentDown) {
    return journal;
  }

  // Main may have been killed, too. Whoever ran then is loaded once more, and to blame only if that happens again.
  const running = journal.activity.filter(({ phase }) => phase === "running");
  const suspects = running.map(({ packageJsonPath }) => packageJsonPath);

  return {
    ...journal,
    activity: running.filter(({ packageJsonPath }) => journal.suspects.includes(packageJsonPath)),
    suspects: [...new Set([...journal.suspects, ...suspects])],
  };
};

/** Keeps on the disk what the extensions of this window are about, for the page that comes after it. */
export const activityJournalInjectable = make("extension-activity-journal", (di) => {
  const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
  const write = di.inject(writeJournalInjectable);
  const writeSync = di.inject(writeJournalSyncInjectable);
  const logWarning = di.inject(logWarningInjectionToken);

  const activity = observable.map<string, Phase>();
  const settled = observable.set<string>();
  const gracePeriods = new Map<string, Disposer>();
  let diagnosis: Diagnosis | undefined;
  let blankedBy: string | undefined;
  let suspects: readonly string[] = [];
  let path: string | undefined;
  let hasFailed = false;

  let sequence = 0;

  const getJournal = (endedCleanly: boolean): Journal => ({
    endedCleanly,
    writtenAt: Date.now(),
    activity: Array.from(activity, ([packageJsonPath, phase]) => ({ packageJsonPath, phase })),
    diagnosis,
    blankedBy,
    suspects,
  });

  const getJournalToWrite = (journalPath: string, endedCleanly = false): JournalToWrite => ({
    path: journalPath,
    content: JSON.stringify(getJournal(endedCleanly)),
    page: performance.timeOrigin,
    sequence: sequence++,
  });

  const tellFailure = (error: unknown) => {
    logWarning(
      `[EXTENSION-ACTIVITY]: could not keep the journal at "${path}": ${error instanceof Error ? error.message : error}`,
    );

    if (!hasFailed) {
      hasFailed = true;
      di.inject(tellTelemetryInjectionToken)({
        name: "extension",
        action: "activity-journal-error",
        userInteraction: false,
        params: { errorCode: isErrnoException(error) ? error.code : kindOfError(error) },
      });
    }
  };

  /** For what may be the last that this page does. Answers whether the journal is on the disk. */
  const keepNow = (): boolean => {
    if (!path) {
      return false;
    }

    const written = writeSync(getJournalToWrite(path));
    result.onError(tellFailure)(written);

    return written.isOk;
  };

  const keep = (journalPath = path, endedCleanly = false) => {
    if (journalPath) {
      void write(getJournalToWrite(journalPath, endedCleanly)).then(result.onError(tellFailure));
    }
  };

  const getPath = async () => {
    const [getSegments = async () => ["application-window"]] = di
      .injectMany(subWindowStorageKeySegmentsInjectionToken)
      .map((segments) => () => segments);

    return `${di.inject(joinPathsInjectionToken)(
      await di.inject(directoryForUserDataInjectionToken),
      "extension-activity",
      ...(await getSegments()),
    )}.json`;
  };

  const begin = async (): Promise<Journal> => {
    const journalPath = await getPath();
    const previous = readJournal(await di.inject(readFileAtomicallyInjectable)(journalPath));
    const interpreted = interpretJournal(previous, di.inject(pageBeforeWentDownInjectionToken)());
    path = journalPath;
    suspects = interpreted.suspects;
    keep();
    onAbort(di.inject(gracefulApplicationCloseSignalInjectionToken), () => keep(journalPath, true));

    return interpreted;
  };

  const previousRun = begin();

  const setPhase = (packageJsonPath: string, phase: Phase) => {
    gracePeriods.get(packageJsonPath)?.();
    runInAction(() => activity.set(packageJsonPath, phase));
  };

  const settle = (packageJsonPath: string) => {
    suspects = suspects.filter((suspect) => suspect !== packageJsonPath);
    runInAction(() => settled.add(packageJsonPath));
  };

  const leave = (packageJsonPath: string) => {
    gracePeriods.get(packageJsonPath)?.();
    gracePeriods.delete(packageJsonPath);
    runInAction(() => {
      activity.delete(packageJsonPath);
      settle(packageJsonPath);
    });
    keep();
  };

  return {
    ofPreviousRun: () => previousRun,
    loading: (packageJsonPath: string) => {
      setPhase(packageJsonPath, "loading");
      keep();
    },
    running: (packageJsonPath: string) => {
      setPhase(packageJsonPath, "running");
      keepNow();
    },
    loaded: (packageJsonPath: string) => {
      setPhase(packageJsonPath, "loaded");
      settle(packageJsonPath);
      keep();
      gracePeriods.set(
        packageJsonPath,
        setControlledTimeout(() => leave(packageJsonPath), gracePeriod),
      );
    },
    gone: leave,
    diagnose: (next: Diagnosis | undefined) => {
      diagnosis = next;
      keep();
    },
    /** As the page that follows would find it, should this one go down now. */
    now: () => getJournal(false),
    /** By an extension, or by one to look for. Answers whether the page that follows will know. */
    blanked: (by: string | Diagnosis): boolean => {
      if (typeof by === "string") {
        blankedBy = by;
      } else {
        diagnosis = by;
      }

      return keepNow();
    },
    /** Until all of them have been loaded, or given up, and nothing is busy any more. */
    whenSettled: (packageJsonPaths: readonly string[]) =>
      when(() => activity.size === 0 && packageJsonPaths.every((each) => settled.has(each))),
  };
});
