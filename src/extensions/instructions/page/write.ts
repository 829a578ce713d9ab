/*
 * Gathers the files for makers of extensions and writes them into the instructions folder below
 * the user's home. When a window opens, a first writing is scheduled for an idle moment, and each
 * change of the driving allowance asks for another. Every writing loads the teaching, builds all
 * texts from the current state and hands them to the folder updater. Writings queue up behind one
 * shared promise, and failures are logged instead of reaching the caller.
 */
import { reaction } from "mobx";
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import { aiToolPublishingPath } from "#assistant/extension-publishing/contracts.ts";
import { aiToolDrivingAllowanceInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { directoryForLogsInjectionToken } from "#core/application-paths/contracts.ts";
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  extensionDevelopmentInstructionInjectableIdPrefix,
  extensionDevelopmentInstructionInjectionToken,
  servedPackagesInjectionToken,
} from "#extensions/kit/contracts.ts";
import { updateFolderInjectable } from "#extensions/written-folders/contracts.ts";
import { cliSocketInjectionToken } from "#shell/command-line/contracts.ts";
import { getPublicExtensionLink } from "#spaces/share-links/contracts.ts";
import {
  extensionDependencyVersionsFileName,
  instructionsFolderSegments,
  loadTeachingInjectionToken,
  publishExtensionScriptFileName,
  reportMissingCapabilityScriptFileName,
} from "../contracts.ts";
import { getIndexFile, getInstructionFile, getVersionsFile } from "../index-file.ts";
import { getPublishScript, getReportScript } from "../scripts.ts";

/**
 * Takes the last part between colons and removes the prefix:
 * `some-feature:extension-development-instruction-tables` becomes `tables.md`.
 */
const toFileName = (injectableId: string) =>
  `${(injectableId.split(":").at(-1) ?? "").replace(extensionDevelopmentInstructionInjectableIdPrefix, "")}.md`;

export const getFilesForMakersInjectable = make("get-files-for-makers", (di) => async () => {
  // Has to come first: the served packages are there only once the teaching has been loaded.
  await di.inject(loadTeachingInjectionToken)();
  const packages = di.inject(servedPackagesInjectionToken);
  // An instruction may be a promise, hence the waiting. The name added here serves both as the key
  // of the file and as the link in the index, which keeps the two in step.
  const instructions = await Promise.all(
    di
      .injectManyWithMeta(extensionDevelopmentInstructionInjectionToken)
      .map(async ({ instance, meta }) => ({
        ...(await instance),
        fileName: toFileName(meta.id),
      })),
  );
  // Read at each writing and then fixed in the text of both scripts.
  const socketPath = di.inject(cliSocketInjectionToken).get().path;

  return {
    [extensionDependencyVersionsFileName]: getVersionsFile(packages),
    ...Object.fromEntries(
      instructions.map((instruction) => [
        instruction.fileName,
        getInstructionFile(instruction, packages),
      ]),
    ),
    [reportMissingCapabilityScriptFileName]: getReportScript(socketPath),
    [publishExtensionScriptFileName]: getPublishScript(socketPath, aiToolPublishingPath),
    "README.md": getIndexFile({
      link: getPublicExtensionLink({
        frontendUrl: di.inject(ostrelPlatformConfigInjectionToken).frontendURL,
        name: "<name>",
      }),
      drivingAllowed: di.inject(aiToolDrivingAllowanceInjectionToken).get().allowed,
      logsFolder: await di.inject(directoryForLogsInjectionToken),
      packages,
      instructions,
    }),
  };
});

/** Writes the instructions once, after a writing that is under way. */
export const writeInstructionsOnceInjectable = make("write-instructions-once", (di) => {
  const directory = di.inject(joinPathsInjectionToken)(
    di.inject(homeDirectoryInjectionToken),
    ...instructionsFolderSegments,
  );
  let last: Promise<void> = Promise.resolve();

  const write = async () => {
    try {
      // The files are complete before the updater is called, so a failure while building them
      // changes nothing in the folder.
      const written = await di.inject(updateFolderInjectable)({
        directory,
        files: await di.inject(getFilesForMakersInjectable)(),
        last: "README.md",
      });

      // Throwing brings a returned failure to the same log line as a thrown one.
      if (!written.isOk) {
        throw written.error;
      }
    } catch (error) {
      di.inject(logErrorInjectionToken)(
        `[dynamic-features] Failed to write extension development instructions: ${formatUnknownError(error)}`,
      );
    }
  };

  return () => {
    // `write` catches its own errors, and the queue depends on that: after a rejection,
    // `then(write)` would skip every later writing. Calls aren't merged, so three in a row write
    // three times, one after the other.
    last = last.then(write);

    return last;
  };
});

/** Tells makers of extensions what this application offers, anew whenever AI tools may or may no longer drive it. */
export const writeExtensionDevelopmentInstructionsInjectable = getInstantInjectableBunch({
  id: "write-extension-development-instructions",
  windows: ["application"],
  run: {
    consumptions: [aiToolDrivingAllowanceInjectionToken],
    instantiate: (di) => () => () => {
      const write = di.inject(writeInstructionsOnceInjectable)();
      const allowance = di.inject(aiToolDrivingAllowanceInjectionToken)();
      // Nobody waits for these files, and the user is looking at a window that has just opened.
      const waiting = requestIdleCallback(() => void write(), { timeout: 10_000 });
      // A reaction doesn't run for the value it starts with, only for changes, which is why the
      // first writing is asked for separately above.
      const stop = reaction(
        () => allowance.get().allowed,
        () => void write(),
      );

      // Drops a first writing that hasn't begun and ends the watching. A writing already under way
      // goes on to its end.
      return () => {
        cancelIdleCallback(waiting);
        stop();
      };
    },
  },
});
