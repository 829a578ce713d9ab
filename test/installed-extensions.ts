/*
 * Writes the state file in which an application started on this home looks for its installed
 * extensions, so it has to be called before that start. The file's name comes from the
 * application's own id function, so that both agree on it.
 */
import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";

/** Gives the application of a home these extensions, as if the user had installed them before. */
export const keepInstalledExtensions = async (
  home: string,
  packageJsonPaths: readonly string[],
): Promise<void> => {
  const storageKey = ["installed-extensions", "local"];
  const di = createContainer("test");
  registerFeature(di, utilityFeature);
  const fileName = di.inject(getPredictableIdInjectionToken)(...storageKey);
  const folder = join(home, "user-data", "persisted-state");
  await mkdir(folder, { recursive: true });
  // The map is stored as pairs of key and value, with the path in both. No paths give an empty
  // map.
  await writeFile(
    join(folder, `${fileName}.json`),
    JSON.stringify({
      storageKey,
      type: "observable-map",
      value: packageJsonPaths.map((packageJsonPath) => [
        packageJsonPath,
        { packageJsonPath, disabled: false },
      ]),
    }),
  );
};
