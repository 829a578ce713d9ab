/*
 * Finds out which extension an error came from. An extension recorded for the error object itself
 * wins; failing that, the stack is searched for the address of a script known to be an
 * extension's. The result is offered to other features through a token, together with the name of
 * the installation.
 */
import { make, provide } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { extensionOfErrorInjectionToken } from "../contracts.ts";
import { installationsByExtensionInjectable } from "./installations.ts";

/** The address that a file of an extension has in the traces of errors. */
export const toScriptAddress = (path: string): string =>
  `file://${encodeURI(path.replaceAll("\\", "/").replace(/^(?!\/)/, "/"))}`;

/** Which extension each script was run for, by the addresses of the scripts. */
export const scriptsOfExtensionsInjectable = make(
  "scripts-of-extensions",
  () => new Map<string, string>(),
);

/** Which extension threw an error, for as long as somebody has the error. */
export const errorAttributionRegistryInjectable = make("error-attribution-registry", () => {
  // Weak keys let errors be collected as usual. They must be objects, so a thrown string can't be
  // recorded, and is attributed to nobody.
  const extensions = new WeakMap<object, string>();

  return {
    attribute: (error: unknown, packageJsonPath: string): void => {
      if (isObject(error)) {
        extensions.set(error, packageJsonPath);
      }
    },
    extensionOf: (error: unknown): string | undefined =>
      isObject(error) ? extensions.get(error) : undefined,
  };
});

export type Attribution = {
  readonly packageJsonPath: string;
  readonly attributedBy: "callback" | "stack-frame";
};

/** The extension that comes first in a trace. */
export const extensionOfStackInjectable = make("extension-of-stack", (di) => {
  const scripts = di.inject(scriptsOfExtensionsInjectable);

  return (stack: string): string | undefined =>
    Array.from(stack.matchAll(/file:\/\/.*?(?=:\d+:\d+)/g), ([address]) =>
      scripts.get(address),
    ).find((packageJsonPath) => packageJsonPath);
});

export const extensionAttributionOfErrorInjectable = make(
  "extension-attribution-of-error",
  (di) => {
    const { extensionOf } = di.inject(errorAttributionRegistryInjectable);
    const extensionOfStack = di.inject(extensionOfStackInjectable);

    return (error: unknown): Attribution | undefined => {
      const thrower = extensionOf(error);

      if (thrower) {
        return { packageJsonPath: thrower, attributedBy: "callback" };
      }

      // Only real Error objects are searched, as other values have no stack to rely on.
      const inStack = error instanceof Error ? extensionOfStack(error.stack ?? "") : undefined;

      return inStack ? { packageJsonPath: inStack, attributedBy: "stack-frame" } : undefined;
    };
  },
);

export const extensionOfErrorForOthersInjectable = provide(extensionOfErrorInjectionToken, (di) => {
  const getAttribution = di.inject(extensionAttributionOfErrorInjectable);
  const installations = di.inject(installationsByExtensionInjectable);

  return (error) => {
    const { packageJsonPath = "" } = getAttribution(error) ?? {};
    // An error may be attributed to an extension that has no installation here; callers then get
    // no name and no path.
    const installation = installations.get(packageJsonPath);

    return installation && { packageJsonPath, name: installation.name };
  };
});
