import { glob, readFile } from "node:fs/promises";
import { join, relative } from "node:path";
import { directoryForLogsInjectionToken } from "#core/application-paths/contracts.ts";
import { homeDirectoryInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { applicationVersionInjectionToken } from "#core/platform/contracts.ts";
import { blankCredentials } from "#core/utilities/texts/blank-credentials.ts";
import { logExportContributorInjectionToken } from "../contracts.ts";
import { getSystemInformation } from "./system-information.ts";
import { type TextFile, zipTexts } from "./zip-texts.ts";

/** Writes a zip file of all that helps support to help a user. */
export const createLogsArchiveInjectable = getInjectable({
  id: "create-logs-archive",
  causesSideEffects: true,
  instantiate: (di) => {
    const logError = di.inject(logErrorInjectionToken);

    const continueWithout = (what: string) => (error: unknown) => {
      logError(`[LOGS-EXPORT] Could not get ${what}, but creating logs export without it`, error);

      return undefined;
    };

    async function* readFiles(folder: string, pattern: string): AsyncIterable<TextFile> {
      for await (const entry of glob(pattern, { cwd: folder, withFileTypes: true })) {
        if (!entry.isFile()) {
          continue;
        }

        const path = join(entry.parentPath, entry.name);
        // Files are written, renamed and removed at this very time.
        const text = await readFile(path, "utf8").catch(continueWithout(path));

        if (text !== undefined) {
          yield { name: relative(folder, path).replaceAll("\\", "/"), text };
        }
      }
    }

    async function* getSystemFile(): AsyncIterable<TextFile> {
      const information = await getSystemInformation(
        di.inject(applicationVersionInjectionToken),
      ).catch(continueWithout("systeminformation"));

      if (information) {
        yield { name: "systeminfo.json", text: JSON.stringify(information, null, 2) };
      }
    }

    async function* getContributedFiles(): AsyncIterable<TextFile> {
      const contributors = di.injectMany(logExportContributorInjectionToken);
      const contributions = contributors.map(({ id, getContent }) =>
        Promise.try(getContent).catch(continueWithout(`content from contributor "${id}"`)),
      );

      for (const contribution of await Promise.all(contributions)) {
        if (contribution) {
          yield { name: contribution.filename, text: contribution.content };
        }
      }
    }

    async function* getFiles(): AsyncIterable<TextFile> {
      yield* readFiles(await di.inject(directoryForLogsInjectionToken), "**/*");
      yield* readFiles(
        join(di.inject(homeDirectoryInjectionToken), ".k8sostrel"),
        "lima/**/{*.log,lima.yaml}",
      );
      yield* getSystemFile();
      yield* getContributedFiles();
    }

    async function* getBlankedFiles(): AsyncIterable<TextFile> {
      for await (const { name, text } of getFiles()) {
        yield { name, text: blankCredentials(text) };
      }
    }

    return (path: string) => zipTexts(path, getBlankedFiles());
  },
});
