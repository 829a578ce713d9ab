/*
 * Follows a folder in the user's home and offers its YAML files as groups of templates. A watcher
 * reports files as they come, change and go, and each report updates a map from path to text. The
 * result is computed from that map, so readers see changes without asking again. Watching starts
 * in the background once the folder exists, and until then the list is empty.
 */
import { computed, observable, runInAction } from "mobx";
import {
  getRelativePathInjectionToken,
  homeDirectoryInjectionToken,
  joinPathsInjectionToken,
  parsePathInjectionToken,
  withOrphanPromiseForInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import {
  readFileAtomicallyInjectionToken,
  waitForPathInjectable,
  watchInjectable,
} from "#storage/file-system/contracts.ts";
import { groupTemplates } from "../template-groups.ts";

/**
 * Accepts .yaml and .yml in any case, so Web.YML counts and web.yaml.bak does not.
 */
const isTemplateFile = (path: string) => /\.ya?ml$/i.test(path);

/** The templates that the user keeps in his home, as he changes them. */
export const userCreateResourceTemplatesInjectable = make(
  "user-create-resource-templates",
  (di) => {
    const folder = di.inject(joinPathsInjectionToken)(
      di.inject(homeDirectoryInjectionToken),
      ".k8sostrel",
      "templates",
    );
    const logger = di.inject(prefixedLoggerInjectable, "USER-CREATE-RESOURCE-TEMPLATES");
    const readFile = di.inject(readFileAtomicallyInjectionToken);
    const paths = {
      parsePath: di.inject(parsePathInjectionToken),
      getRelativePath: di.inject(getRelativePathInjectionToken),
    };
    // Keyed by the full path, so files with the same name in different folders stay apart.
    const templates = observable.map<string, string>({}, { deep: false });

    const waitForFolder = async () => {
      // The pause doubles after each failure, 1, 2, then 4 seconds, and the loop has no last try.
      // It ends only when the wait for the folder succeeds.
      for (let pause = 1_000; ; pause *= 2) {
        try {
          await di.inject(waitForPathInjectable)(folder);

          return;
        } catch (error) {
          logger.warn(
            `encountered error while waiting for ${folder} to exist, waiting and trying again`,
            error,
          );
          await di.inject(delayInjectionToken)(pause);
        }
      }
    };

    // One handler serves both events, since setting a path again simply replaces its text.
    const onAddOrChange = async (path: string) => {
      if (!isTemplateFile(path)) {
        return;
      }

      const text = await readFile(path);

      // A file can vanish between the report and the read, so ENOENT is passed over without a
      // warning. After any failed read the map keeps the earlier text, if there was one.
      if (text.isOk) {
        runInAction(() => templates.set(path, text.value));
      } else if (text.error.code !== "ENOENT") {
        logger.warn(`encountered error while reading ${path}`, text.error);
      }
    };

    const watchFolder = async () => {
      await waitForFolder();
      // awaitWriteFinish holds a report back until the file has been still for 1,000 ms, so a
      // template isn't read while it is half written.
      const watcher = di.inject(watchInjectable)(folder, {
        ignorePermissionErrors: true,
        usePolling: false,
        awaitWriteFinish: { stabilityThreshold: 1_000, pollInterval: 100 },
        atomic: 150,
      });

      watcher.on("add", onAddOrChange);
      watcher.on("change", onAddOrChange);
      // Other files need no check here, as deleting a path that the map doesn't hold changes
      // nothing.
      watcher.on("unlink", (path) => runInAction(() => templates.delete(path)));
      watcher.on("error", (error) =>
        logger.warn(`encountered error while watching files under ${folder}`, error),
      );
    };

    // The watching is started but not awaited, so the injectable can return at once even if the
    // folder never appears.
    di.inject(withOrphanPromiseForInjectionToken)("user-create-resource-templates")(watchFolder)();

    // Grouping reads the observable map inside computed, which is why each change to the map leads
    // to new groups.
    return computed(() => groupTemplates(templates, folder, paths));
  },
);
