/*
 * Reads the package.json of an extension and makes an Extension of it. The path is checked first,
 * then the file is read and its content checked; the first failure is returned as an error Result
 * and the later steps are skipped.
 */
import { getInjectable, lifecycleEnum, make } from "#core/container/injectable.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import type { ExtensionManifest } from "#extensions/kit/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import type { Extension, InstallationError } from "../contracts.ts";
import { installationErrors } from "./installation-errors.ts";

/**
 * Looks at the text of the path alone. "/a/package.json" passes, while a bare "package.json" and
 * "/a/my-package.json" don't, as a separator has to stand right before the name.
 */
export const validatePackageJsonPathInjectable = make(
  "validate-package-json-path",
  () =>
    (path: string): Result<string, InstallationError> =>
      /[\\/]package\.json$/.test(path) ? result.ok(path) : installationErrors.invalidPath(path),
);

export const getExtensionPackageJsonInjectable = make("get-extension-package-json", (di) => {
  const readJsonFile = di.inject(readJsonFileInjectable);

  return async (path: string): Promise<Result<ExtensionManifest, InstallationError>> => {
    const read = await readJsonFile(path);

    if (!read.isOk) {
      const reason = isErrorObject(read.error) ? read.error.message : String(read.error);

      return installationErrors.unreadableManifest(path, reason);
    }

    return isManifest(read.value)
      ? result.ok(read.value)
      : installationErrors.unreadableManifest(path, "it names no package");
  };
});

/**
 * Checks the name alone, from which the extension's id is taken. The other fields of the type are
 * not verified here.
 */
const isManifest = (value: unknown): value is ExtensionManifest =>
  isObject(value) && "name" in value && typeof value.name === "string";

/**
 * Transient, so each injection asks for the file again and a new installation can see a changed
 * manifest.
 */
export const packageJsonInjectable = getInjectable({
  id: "package-json",
  lifecycle: lifecycleEnum.transient,
  instantiate: async (di, path: string) => {
    const valid = di.inject(validatePackageJsonPathInjectable)(path);

    return valid.isOk ? di.inject(getExtensionPackageJsonInjectable)(path) : valid;
  },
});

export const extensionInjectable = getInjectable({
  id: "extension",
  lifecycle: lifecycleEnum.transient,
  // An error passes through the map untouched. The id is the package's name, not its path.
  instantiate: async (di, packageJsonPath: string): Promise<Result<Extension, InstallationError>> =>
    result.map(await di.inject(packageJsonInjectable, packageJsonPath), (packageJson) => ({
      packageJsonPath,
      packageJson,
      id: packageJson.name,
    })),
});
