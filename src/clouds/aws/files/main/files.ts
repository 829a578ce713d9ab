/*
 * Reads and changes the two files in which the AWS tools keep profiles. Reading for use merges the
 * library's view with profiles that only the parser in ini-text.ts finds. Writing turns the wanted
 * change into a new text and replaces the file only if it is still the one that was read, starting
 * again otherwise. Work that spans several reads and writes goes through a queue of its own.
 */
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { make, provide } from "#core/container/injectable.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import {
  readFileAtomicallyInjectionToken,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  changeAwsFilesInjectionToken,
  loadAwsSharedConfigFilesInjectionToken,
  loadRawSharedConfigFileInjectionToken,
  loadRawSharedCredentialsFileInjectionToken,
  type RawChange,
  type RawSections,
  readIniFileInjectionToken,
  writeIniFileInjectionToken,
  writeSharedConfigFileInjectionToken,
  writeSharedCredentialsFileInjectionToken,
} from "./contracts.ts";
import { changeIniText, readIniText } from "./ini-text.ts";

const getPath = (di: Di, name: string) =>
  di.inject(joinPathsInjectionToken)(di.inject(homeDirectoryInjectionToken), ".aws", name);

export const sharedConfigFilePathInjectable = make("shared-config-file-path", (di) =>
  getPath(di, "config"),
);

export const sharedCredentialsFilePathInjectable = make("shared-credentials-file-path", (di) =>
  getPath(di, "credentials"),
);

/** Uses the environment variables that name other files, too. */
export const loadSharedConfigFilesInjectable = provide(
  loadAwsSharedConfigFilesInjectionToken,
  (di) => async () => {
    const { AWS_CONFIG_FILE, AWS_SHARED_CREDENTIALS_FILE } = di
      .inject(environmentVariablesInjectionToken)
      .get();
    const readFile = di.inject(readIniFileInjectionToken);
    const { loadSharedConfigFiles } = await import("@smithy/core/config");

    // The library's cache is bypassed, so that edits made outside show up. The two reads of our
    // own serve twice: they reveal files that can't be read, and they supply the profiles that the
    // library leaves out.
    const [loaded, config, credentials] = await Promise.all([
      withTryForResult(loadSharedConfigFiles)({ ignoreCache: true }),
      readFile(AWS_CONFIG_FILE || di.inject(sharedConfigFilePathInjectable)),
      readFile(AWS_SHARED_CREDENTIALS_FILE || di.inject(sharedCredentialsFilePathInjectable)),
    ]);

    // The library takes what it can't read for empty. Then all profiles would be gone.
    if (!loaded.isOk || ![config, credentials].every(isReadOrMissing)) {
      return result.error(new Error("Failed to load AWS config files"));
    }

    // From "profile two words" the pattern takes the name "two words", while "profile work"
    // doesn't match and stays as the library read it. In the credentials file, headers are bare
    // names without "profile". Later spreads win, so our own reading counts for names with blanks.
    return result.ok({
      configFile: {
        ...loaded.value.configFile,
        ...getProfilesWithBlanks(config, /^profile (.*\s.*)$/),
      },
      credentialsFile: {
        ...loaded.value.credentialsFile,
        ...getProfilesWithBlanks(credentials, /^(.*\s.*)$/),
      },
    });
  },
);

/**
 * A missing file is normal, as a user may have only one of the two. Another failure, such as
 * denied access, makes the whole load fail.
 */
const isReadOrMissing = (read: Result<RawSections, Error>) =>
  read.isOk || ("code" in read.error && read.error.code === "ENOENT");

/** The profiles that the tools of AWS know, and its library for JavaScript doesn't. */
const getProfilesWithBlanks = (read: Result<RawSections, Error>, header: RegExp) =>
  Object.fromEntries(
    Array.from(read.isOk ? read.value : []).flatMap(([text, settings]) => {
      const name = header.exec(text)?.[1];

      return name === undefined ? [] : [[name, Object.fromEntries(settings)] as const];
    }),
  );

export const readIniFileInjectable = provide(readIniFileInjectionToken, (di) => async (path) => {
  const text = await di.inject(readFileAtomicallyInjectionToken)(path);

  return result.map(text, readIniText);
});

export const loadRawSharedConfigFileInjectable = provide(
  loadRawSharedConfigFileInjectionToken,
  (di) => () => di.inject(readIniFileInjectionToken)(di.inject(sharedConfigFilePathInjectable)),
);

export const loadRawSharedCredentialsFileInjectable = provide(
  loadRawSharedCredentialsFileInjectionToken,
  (di) => () =>
    di.inject(readIniFileInjectionToken)(di.inject(sharedCredentialsFilePathInjectable)),
);

/**
 * Turns a full set of sections into a change like the others. The maps put in are not those that
 * changeIniText has just read, and it knows a renamed section by its map. Thus a new name in a
 * full set counts as one section removed and another added.
 */
const toChange = (wanted: RawChange) =>
  typeof wanted === "function"
    ? wanted
    : (sections: RawSections) => {
        sections.clear();

        for (const [header, settings] of wanted) {
          sections.set(header, settings);
        }
      };

export const writeIniFileInjectable = provide(writeIniFileInjectionToken, (di) => {
  const readFile = di.inject(readFileAtomicallyInjectionToken);
  const writeFile = di.inject(writeFileAtomicallyInjectionToken);

  return async ({ configFile, filePath }) => {
    // Each round starts from a fresh read, and so the change is applied to what the file says now.
    // There is no limit to the rounds: they end with a success, a text without changes or an error
    // other than ESTALE.
    for (;;) {
      const current = await readFile(filePath);
      const isMissing = !current.isOk && current.error.code === "ENOENT";

      if (!current.isOk && !isMissing) {
        return current;
      }

      // A missing file counts as an empty text, to which new sections are then added.
      const text = current.isOk ? current.value : "";

      // This character takes the place of bytes that can't be decoded. Writing the text back would
      // lose them for good, so the file is left alone.
      if (text.includes("\uFFFD")) {
        return result.error(new Error(`${filePath} is not written in UTF-8`));
      }

      // The change may throw to refuse, and so may the writer for headers or values that can't
      // stand in the file. Both end as an error with nothing written.
      const changed = withTryForResult(changeIniText)(text, toChange(configFile));

      if (!changed.isOk) {
        return result.error(changed.error as Error);
      }

      if (changed.value === text) {
        return result.ok();
      }

      // `replaces` names the text that the change was based on. A new file is made with mode 0600,
      // readable and writable for its owner only, since it may hold keys.
      const written = await writeFile(filePath, changed.value, {
        replaces: text,
        ...(isMissing && { mode: 0o600 }),
      });

      // The tools of AWS write in place: what was read may have been half a file, or is old by now.
      if (written.isOk || written.error.code !== "ESTALE") {
        return written;
      }
    }
  };
});

export const writeSharedConfigFileInjectable = provide(
  writeSharedConfigFileInjectionToken,
  (di) => (configFile) =>
    di.inject(writeIniFileInjectionToken)({
      configFile,
      filePath: di.inject(sharedConfigFilePathInjectable),
    }),
);

export const writeSharedCredentialsFileInjectable = provide(
  writeSharedCredentialsFileInjectionToken,
  (di) => (configFile) =>
    di.inject(writeIniFileInjectionToken)({
      configFile,
      filePath: di.inject(sharedCredentialsFilePathInjectable),
    }),
);

/**
 * The limiter is made outside the returned function, so that calls share one queue. A change must
 * not await another one from inside itself: the inner would wait for the outer to end, and neither
 * would.
 */
export const changeAwsFilesInjectable = provide(changeAwsFilesInjectionToken, () => {
  const oneByOne = withConcurrencyLimit(1);

  return (change) => oneByOne(change)() as ReturnType<typeof change>;
});
