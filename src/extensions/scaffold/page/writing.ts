/*
 * Puts together the text of each file of a new extension and writes them as one folder. The
 * templates are filled into a record from whole paths to texts, which is then cut to paths within
 * the folder and given to the writer of whole folders. The same route serves two callers: the
 * command, for an extension the user asks for, and a task at the start of the application, which
 * keeps a sample under a fixed name for older extensions to be compared with.
 */
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { loadTeachingInjectionToken } from "#extensions/instructions/contracts.ts";
import {
  scaffoldedExtensionSkillInjectionToken,
  servedPackagesInjectionToken,
} from "#extensions/kit/contracts.ts";
import { npmSettingsForPackagesInjectionToken } from "#extensions/toolkit/contracts.ts";
import {
  type WrittenFiles,
  writeWholeFolderInjectable,
} from "#extensions/written-folders/contracts.ts";
import manifest from "#package.json" with { type: "json" };
import { getPublicExtensionLink } from "#spaces/share-links/contracts.ts";
import {
  agentsInstructionsIndirectionContents,
  aiToolInstructionsIndirectionFilenamesInjectionToken,
  aiToolSkillsDirectoriesInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import {
  bannerSvgTemplate,
  distIndexJsPlaceholderTemplate,
  gitignoreTemplate,
  iconSvgTemplate,
  indexTsTemplate,
  npmrcTemplate,
  packageJsonTemplate,
  placeholderInjectableTsxTemplate,
  tsconfigTemplate,
} from "../code-templates.ts";
import {
  currentScaffoldExtensionName,
  currentScaffoldPathSegments,
  type ScaffoldPaths,
  scaffoldPathsFor,
} from "../contracts.ts";
import {
  agentsMdTemplate,
  changelogMdTemplate,
  claudeSettingsJsonTemplate,
  readmeMdTemplate,
  renderSkillFile,
} from "../text-templates.ts";

/**
 * Indents by two spaces and ends with a line break, the format that the skill for syncing
 * dependencies tells AI tools to keep.
 */
const toJson = (value: unknown) => `${JSON.stringify(value, undefined, 2)}\n`;

/** Those of packages that are made with the application, but not served by it. */
const versionsOfTools = {
  "@k8sostrel/package-build": "1.0.0",
  "@k8sostrel/typescript": "1.0.0",
  "@types/react": manifest.devDependencies["@types/react"],
  rimraf: "6.0.0",
};

/** The files of an extension that is new, by their whole paths. */
export const getScaffoldFilesInjectable = make(
  "get-scaffold-files",
  (di) =>
    async (name: string, paths: ScaffoldPaths): Promise<WrittenFiles> => {
      // Awaited before anything else, so that the served packages and the skills below are read
      // after the loading is done.
      await di.inject(loadTeachingInjectionToken)();
      const served = di
        .inject(servedPackagesInjectionToken)
        .map(({ name: servedName, version }) => [servedName, version] as const);
      // The later spread wins: if a served package had the name of one of the tools, the version
      // in versionsOfTools would be used.
      const packageJson = packageJsonTemplate(name, {
        ...Object.fromEntries(served),
        ...versionsOfTools,
      });
      const skills = di.injectMany(scaffoldedExtensionSkillInjectionToken);
      const skillsFolders = di.inject(aiToolSkillsDirectoriesInjectionToken)();
      const link = getPublicExtensionLink({
        frontendUrl: di.inject(ostrelPlatformConfigInjectionToken).frontendURL,
        name,
      });
      const inFolder = (path: string) => `${paths.directoryPath}/${path}`;

      // Each key has to begin with the directory and a slash, since writeScaffoldFilesInjectable
      // cuts that off. On equal keys the later entry wins, so a generated file name that matches
      // one above replaces its text. Skills are written once for each skills folder: two folders
      // and five skills give ten files.
      return {
        [paths.packageJsonPath]: toJson(packageJson),
        [paths.tsconfigPath]: toJson(tsconfigTemplate()),
        [paths.srcIndexTsPath]: indexTsTemplate(name),
        [paths.srcPlaceholderInjectableTsxPath]: placeholderInjectableTsxTemplate(name),
        [paths.distIndexJsPath]: distIndexJsPlaceholderTemplate(name),
        [paths.gitignorePath]: gitignoreTemplate(),
        [paths.npmrcPath]: npmrcTemplate(di.inject(npmSettingsForPackagesInjectionToken)),
        [paths.readmeMdPath]: readmeMdTemplate(name, link),
        [paths.changelogMdPath]: changelogMdTemplate(packageJson.version),
        [paths.iconSvgPath]: iconSvgTemplate(),
        [paths.bannerSvgPath]: bannerSvgTemplate(name),
        [paths.agentsMdPath]: agentsMdTemplate(name),
        ...Object.fromEntries(
          di
            .inject(aiToolInstructionsIndirectionFilenamesInjectionToken)()
            .map((fileName) => [inFolder(fileName), agentsInstructionsIndirectionContents]),
        ),
        [paths.claudeSettingsJsonPath]: toJson(
          claudeSettingsJsonTemplate(paths.extensionDevelopmentInstructionsPath),
        ),
        ...Object.fromEntries(
          skillsFolders.flatMap((folder) =>
            skills.map((skill) => [
              inFolder(`${folder}/${skill.name}/SKILL.md`),
              renderSkillFile(skill),
            ]),
          ),
        ),
      };
    },
);

/**
 * The id does double work: the command compares it to recognize a declined question, and passes it
 * on as the id of the notification.
 */
export type ScaffoldError = { readonly id: string; readonly message: string };

/** Makes the folder of a new extension. It is there whole, or not at all. */
export const writeScaffoldFilesInjectable = make("write-scaffold-files", (di) => {
  const getFiles = di.inject(getScaffoldFilesInjectable);

  return async ({
    name,
    paths,
    replaces = false,
  }: {
    readonly name: string;
    readonly paths: ScaffoldPaths;
    /** Puts it in the place of one that is there. */
    readonly replaces?: boolean;
  }): Promise<Result<ScaffoldPaths, ScaffoldError>> => {
    const { directoryPath } = paths;
    // Cuts the directory and the slash after it from each path. "/x/my-extension" has 15
    // characters, so slicing "/x/my-extension/src/index.ts" from 16 leaves "src/index.ts". A
    // directory that ended in a slash would cost each path its first letter.
    const files = Object.entries(await getFiles(name, paths)).map(
      ([path, text]) => [path.slice(directoryPath.length + 1), text] as const,
    );
    const written = await di.inject(writeWholeFolderInjectable)({
      directory: directoryPath,
      files: Object.fromEntries(files),
      replaces,
    });

    // The writer's message is kept and the directory put before it, as this text is shown to the
    // user as it is.
    return written.isOk
      ? result.ok(paths)
      : result.error({
          id: "scaffold-failure-write-error",
          message: `Failed to scaffold extension at "${directoryPath}": ${written.error.message}`,
        });
  };
});

/** Keeps the extension on the disk that this application would write today, for older ones to be compared with. */
export const writeCurrentScaffoldInjectableBunch = getInstantInjectableBunch({
  id: "dynamic-features-preferences.write-current-scaffold",
  windows: ["application"],
  run: {
    consumptions: [homeDirectoryInjectionToken, joinPathsInjectionToken],
    // The timeout makes the wait end after about ten seconds even if the window is never idle, so
    // a busy start delays the sample but doesn't prevent it.
    instantiate: (di) => () => async () => {
      // Nobody waits for it, and the user is looking at a window that has just opened.
      await new Promise((resolve) => requestIdleCallback(resolve, { timeout: 10_000 }));
      const directory = di.inject(joinPathsInjectionToken)()(
        di.inject(homeDirectoryInjectionToken)(),
        ...currentScaffoldPathSegments,
      );
      // The folder of an earlier start is usually there already, so this one has to replace it.
      // Otherwise the sample would show what an older version of the application wrote.
      const written = await di.inject(writeScaffoldFilesInjectable)()({
        name: currentScaffoldExtensionName,
        paths: scaffoldPathsFor(directory),
        replaces: true,
      });

      // There is no caller to hand a Result to and no user waiting, so a failure becomes an
      // exception.
      if (!written.isOk) {
        throw new Error(
          `Could not write the extension Ostrel scaffolds today: ${written.error.message}`,
        );
      }
    },
  },
});
