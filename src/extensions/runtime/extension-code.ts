import {
  getSharedFunction,
  getSynchronousSharedFunction,
} from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

// Windows can't read files, so main finds and reads what an extension is made of.

/** Where an import leads. */
export type Destination =
  | { readonly kind: "file"; readonly path: string }
  /** A module of Node.js, which windows don't have. */
  | { readonly kind: "built-in" }
  /** The importing package does without it in windows. */
  | { readonly kind: "left-out" };

export type ExtensionModule = {
  readonly path: string;
  readonly source: string;
  /** What it imports, as far as that stands in its source and is there. */
  readonly imports: Readonly<Record<string, Destination>>;
  /** What the package needs that it belongs to. Absent for the extension's own code. */
  readonly dependencies?: Readonly<Record<string, string>>;
};

export type ExtensionCode = {
  readonly packageJsonPath: string;
  /** From the folder of the `package.json`. */
  readonly entrypoint: string;
  /** What the application serves, which is not read from the disk. */
  readonly served: readonly string[];
};

/** Reads the entry point of an extension, which comes first, and all that it imports. */
export const readExtensionCodeInjectable =
  getSharedFunction<(code: ExtensionCode) => Promise<Result<readonly ExtensionModule[]>>>(
    "read-extension-code",
  );

export type Import = {
  readonly packageJsonPath: string;
  /** The path of the module that imports. */
  readonly importer: string;
  readonly specifier: string;
};

type ImportedModule = {
  readonly destination: Destination;
  readonly module?: ExtensionModule;
};

/** Reads a module that its importer's source didn't tell of. The window stands still meanwhile. */
export const readImportedModuleInjectable =
  getSynchronousSharedFunction<(imported: Import) => MaybePromise<Result<ImportedModule>>>(
    "read-imported-module",
  );
