import { satisfies } from "semver";
import { developmentOnlyTag } from "#core/container/blocking.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di2 } from "#core/container/di.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

// What the application offers to extensions, and what it teaches about that. A host package is served under a
// public name, and extensions get the very objects that the application uses.

/** The fields that are read of the `package.json` of a host package. */
export type HostPackageManifest = { readonly name: string; readonly version: string };

/** A package that the application serves, as developers are told of it. */
export type ServedPackage = HostPackageManifest & { readonly isInternal: boolean };

/** All of them, libraries included. There once the instructions for developers have been loaded. */
export const servedPackagesInjectionToken =
  getServiceInjectionToken<readonly ServedPackage[]>("served-packages");

/** The fields about an extension in its `package.json`. Nobody has checked them. */
export type ExtensionManifest = {
  readonly name: string;
  readonly version: string;
  readonly main?: string;
  readonly dependencies?: Readonly<Record<string, string>>;
  readonly peerDependencies?: Readonly<Record<string, string>>;
  readonly [key: string]: unknown;
};

/** The extension that imports something. */
export type ImportContext = {
  readonly packageJsonPath: string;
  readonly packageJson: ExtensionManifest;
  readonly hasInternalTier: boolean;
};

/** Called before an import. It refuses by throwing. */
export type PreImportCallback = (context: ImportContext, specifier: string) => void;

/** The manifests of the host packages, by their names. */
export const extensionDependencyPackageJsonInjectionToken = getInjectionToken2<
  () => HostPackageManifest
>({ id: "extension-dependency-package-json", cardinality: "zero-or-many" })();

/** The callbacks that run before an import, by the name of a host package or by a whole scope such as "@k8sostrel". */
export const preImportCallbackForExtensionInjectionToken = getInjectionToken2<
  () => PreImportCallback
>({ id: "pre-import-callback-for-extension", cardinality: "zero-or-many" })();

/** The modules that every extension may import, by their names. */
export const importableDependencyInjectionToken = getInjectionToken2<() => unknown>({
  id: "importable-dependency",
  cardinality: "zero-or-many",
})();

/** The modules that only extensions with the internal tier may import, by their names. */
export const internalImportableDependencyInjectionToken = getInjectionToken2<() => unknown>({
  id: "internal-importable-dependency",
  cardinality: "zero-or-many",
})();

/** Modules of Node.js in versions for windows, by their names. Only packages that extensions bring get them. */
export const modulesOfNodeForPackagesInjectionToken = getServiceInjectionToken<
  Readonly<Record<string, unknown>>
>("modules-of-node-for-packages");

export type ExtensionToGrant = Pick<ImportContext, "packageJsonPath" | "packageJson">;

/** An extension has the internal tier if any of these says so. */
export const internalExtensionDependencyGrantInjectionToken = getInjectionToken2<
  () => (extension: ExtensionToGrant) => boolean
>({ id: "internal-extension-dependency-grant", cardinality: "zero-or-many" })();

export const asInternalExtensionDependencyGrant = (grant: {
  readonly id: string;
  readonly instantiate: (di: Di2) => () => (extension: ExtensionToGrant) => boolean;
}) => getInjectable2({ ...grant, injectionToken: internalExtensionDependencyGrantInjectionToken });

/** Two copies of these in one page don't know of each other, whatever their versions. */
const librariesOfWholePage = ["react", "react-dom", "mobx", "mobx-react"];

/** Whether extensions, and the packages that they bring, get a package from the application alone. */
export const isOfApplicationAlone = (packageName: string): boolean =>
  /^@(?:k8sostrel|ostrelapp)\//.test(packageName) || librariesOfWholePage.includes(packageName);

/** Whether a version is one that a range asks for, also if it is a build from before a release. */
export const fitsRange = (version: string, range: string): boolean =>
  satisfies(version, range, { includePrerelease: true });

/** The ranges that an extension declares. Those of peers win. */
export const getDeclaredRanges = ({
  dependencies,
  peerDependencies,
}: Pick<ExtensionManifest, "dependencies" | "peerDependencies">): Readonly<
  Record<string, string>
> => ({ ...dependencies, ...peerDependencies });

/** An import was refused because the extension asks for another version than this application has. */
export class UnfitRangeError extends Error {
  override readonly name = "UnfitRangeError";
}

export type HostPackageDeclaration = {
  readonly packageJson: HostPackageManifest;
  readonly exports: unknown;
  readonly tags?: readonly string[];
  readonly tier?: "public" | "internal";
};

export const getExtensionDependencyInjectableBunch = ({
  packageJson,
  exports,
  tags = [],
  tier = "public",
}: HostPackageDeclaration) => {
  const { name, version } = packageJson;

  return getInjectableBunch({
    packageJson: getInjectable2({
      id: `extension-dependency-package-json-${name}`,
      injectionToken: extensionDependencyPackageJsonInjectionToken.for(name),
      tags,
      instantiate: () => () => packageJson,
    }),

    preImportCallback: getInjectable2({
      id: `extension-dependency-pre-import-callback-${name}`,
      injectionToken: preImportCallbackForExtensionInjectionToken.for(name),
      consumptions: [extensionDependencyPackageJsonInjectionToken],
      tags,
      instantiate: (di) => {
        const getManifests = di.injectMany(extensionDependencyPackageJsonInjectionToken);

        return () => (context) => {
          const ranges = getDeclaredRanges(context.packageJson);
          const isRefused = (manifest: HostPackageManifest) => {
            const range = ranges[manifest.name];

            return range !== undefined && !fitsRange(manifest.version, range);
          };

          if (!isRefused(packageJson)) {
            return;
          }

          const others = getManifests()
            .filter((manifest) => manifest.name !== name && isRefused(manifest))
            .map((other) => `"${other.name}" (${ranges[other.name]}) needs "^${other.version}"`)
            .sort();

          throw new UnfitRangeError(
            [
              `Declared range for "${name}" (${ranges[name]}) is not compatible with Ostrel's ${version}. Declare "^${version}" instead`,
              ...(others.length > 0
                ? [`Ostrel refuses these declared ranges too: ${others.join(", ")}`]
                : []),
            ].join(". "),
          );
        };
      },
    }),

    exports:
      tier === "public"
        ? getInjectable2({
            id: `importable-dependency-${name}`,
            injectionToken: importableDependencyInjectionToken.for(name),
            tags,
            instantiate: () => () => exports,
          })
        : getInjectable2({
            id: `internal-importable-dependency-${name}`,
            injectionToken: internalImportableDependencyInjectionToken.for(name),
            tags,
            instantiate: () => () => exports,
          }),
  });
};

type Declaration = Pick<HostPackageDeclaration, "packageJson" | "exports">;

/** Offers a package to every extension. */
export const asExtensionDependency = ({ packageJson, exports }: Declaration) =>
  getExtensionDependencyInjectableBunch({ packageJson, exports });

/** Offers a package to extensions with the internal tier. */
export const asInternalExtensionDependency = ({ packageJson, exports }: Declaration) =>
  getExtensionDependencyInjectableBunch({ packageJson, exports, tier: "internal" });

/** Offers a package to every extension, in development builds. */
export const asExtensionDependencyForDevelopmentOnly = ({ packageJson, exports }: Declaration) =>
  getExtensionDependencyInjectableBunch({ packageJson, exports, tags: [developmentOnlyTag] });

/** Teaches developers of extensions how to use something of a host package. */
export type ExtensionDevelopmentInstruction = {
  readonly title: string;
  readonly description: string;
  readonly package: HostPackageManifest;
  /** Markdown. */
  readonly body: string;
};

export const extensionDevelopmentInstructionInjectionToken = getInjectionToken2<
  () => MaybePromise<ExtensionDevelopmentInstruction>
>({ id: "extension-development-instruction", cardinality: "zero-or-many" })();

export const extensionDevelopmentInstructionInjectableIdPrefix =
  "extension-development-instruction-";

export const getExtensionDevelopmentInstructionInjectableId = (instructionId: string): string =>
  `${extensionDevelopmentInstructionInjectableIdPrefix}${instructionId}`;

/** `id` also names the file that is written from it. */
export const asExtensionDevelopmentInstruction = ({
  id,
  ...instruction
}: ExtensionDevelopmentInstruction & { readonly id: string }) =>
  getInjectable2({
    id: getExtensionDevelopmentInstructionInjectableId(id),
    injectionToken: extensionDevelopmentInstructionInjectionToken,
    instantiate: () => () => instruction,
  });

/** A skill for AI coding tools that every new extension is made with. */
export type ScaffoldedExtensionSkill = {
  /** Also the command that calls it. */
  readonly name: string;
  readonly description: string;
  /** Markdown. */
  readonly body: string;
};

export const scaffoldedExtensionSkillInjectionToken = getInjectionToken2<
  () => ScaffoldedExtensionSkill
>({ id: "scaffolded-extension-skill", cardinality: "zero-or-many" })();

export const asScaffoldedExtensionSkill = (skill: ScaffoldedExtensionSkill) =>
  getInjectable2({
    id: `scaffolded-extension-skill-${skill.name}`,
    injectionToken: scaffoldedExtensionSkillInjectionToken,
    instantiate: () => () => skill,
  });

export const asScaffoldedExtensionSkillForDevelopmentOnly = (skill: ScaffoldedExtensionSkill) =>
  getInjectable2({
    id: `scaffolded-extension-skill-${skill.name}`,
    injectionToken: scaffoldedExtensionSkillInjectionToken,
    tags: [developmentOnlyTag],
    instantiate: () => () => skill,
  });
