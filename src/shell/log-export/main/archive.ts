import { glob, readFile } from "node:fs/promises";
import { join, relative } from "node:path";
import { directoryForLogsInjectionToken } from "#core/application-paths/contracts.ts";
import { homeDirectoryInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { applicationVersionInjectionToken } from "#core/platform/contracts.ts";
import { logExportContributorInjectionToken } from "../contracts.ts";
import { blankCredentials } from "./blank-credentials.ts";
import { getSystemInformation } from "./system-information.ts";
import { type TextFile, zipTexts } from "./zip-texts.ts";

/** Writes a zip file of all that helps support to help a user. */
export const createLogsArchiveInjectable = getInjectable2({
  id: "create-logs-archive",
  causesSideEffects: true,
  consumptions: [
    logErrorInjectionToken,
    homeDirectoryInjectionToken,
    applicationVersionInjectionToken,
    directoryForLogsInjectionToken,
    logExportContributorInjectionToken,
  ],
  instantiate: (di) => () => {
    const logError = di.inject(logErrorInjectionToken)();

    async function* getSystemFile(): AsyncIterable<TextFile> {
      try {
        const information = await getSystemInformation(
          di.inject(applicationVersionInjectionToken)(),
        );

        yield { name: "systeminfo.json", text: JSON.stringify(information, null, 2) };
      } catch (error) {
        logError(
          "[LOGS-EXPORT] Could not get systeminformation, but creating logs export without it",
          error,
        );
      }
    }

    async function* getContributedFiles(): AsyncIterable<TextFile> {
      const contributors = di.injectMany(logExportContributorInjectionToken)();
      const contents = contributors.map(async ({ id, getContent }) => {
        try {
          return await getContent();
        } catch (error) {
          logError(
            `[LOGS-EXPORT] Could not get content from contributor "${id}", but creating logs export without it`,
            error,
          );

          return undefined;
        }
      });

      for (const contribution of await Promise.all(contents)) {
        if (contribution) {
          yield { name: contribution.filename, text: contribution.content };
        }
      }
    }

    async function* getFiles(): AsyncIterable<TextFile> {
      yield* readFiles(await di.inject(directoryForLogsInjectionToken)(), "**/*");
      yield* readFiles(
        join(di.inject(homeDirectoryInjectionToken)(), ".k8sostrel"),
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

async function* readFiles(folder: string, pattern: string): AsyncIterable<TextFile> {
  for await (const entry of glob(pattern, { cwd: folder, withFileTypes: true })) {
    if (entry.isFile()) {
      const path = join(entry.parentPath, entry.name);

      yield {
        name: relative(folder, path).replaceAll("\\", "/"),
        text: await readFile(path, "utf8"),
      };
    }
  }
}
