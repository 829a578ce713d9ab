/*
 * Registers both import guards with one public and one internal package, then tries specifiers
 * against them. Each row holds a specifier, whether the extension has the internal tier, and the
 * message expected, where undefined means that the import goes through.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import {
  asExtensionDependency,
  asInternalExtensionDependency,
  preImportCallbackForExtensionInjectionToken,
} from "../contracts.ts";
import {
  k8sostrelNamespaceImportCheckInjectable,
  ostrelappNamespaceImportCheckInjectable,
} from "./import-guards.ts";

/**
 * Fits the refusals where no served package can be named instead. The last row spells out its own
 * message, because there a public package answers to the new name.
 */
const getMessage = (name: string) =>
  `Tried to import "${name}", which is not available. Rebuild the extension against the extension APIs of this Ostrel version`;

it.each([
  ["@k8sostrel/table-contracts", false, undefined],
  // The extension may well have a copy of it.
  ["@k8sostrel/table-contracts/parts", false, getMessage("@k8sostrel/table-contracts/parts")],
  ["@ostrelapp/kube-api", true, undefined],
  ["@ostrelapp/kube-api", false, getMessage("@ostrelapp/kube-api")],
  [
    "@ostrelapp/table-contracts",
    false,
    'Tried to import "@ostrelapp/table-contracts", which is not available. It is now published as "@k8sostrel/table-contracts". Rebuild the extension against it',
  ],
])(
  "refuses what of our scopes is not served: %s, with the internal tier: %s",
  (name, hasInternalTier, message) => {
    const di = createContainer("window");
    di.register(
      k8sostrelNamespaceImportCheckInjectable,
      ostrelappNamespaceImportCheckInjectable,
      asExtensionDependency({
        packageJson: { name: "@k8sostrel/table-contracts", version: "1.0.0" },
        exports: {},
      }),
      asInternalExtensionDependency({
        packageJson: { name: "@ostrelapp/kube-api", version: "1.0.0" },
        exports: {},
      }),
    );
    const [scope = ""] = name.split("/");
    // The guards are registered by scope, so the part before the first slash finds the one that
    // applies.
    const [check] = di.injectMany(preImportCallbackForExtensionInjectionToken.for(scope));
    const context = {
      packageJsonPath: "/tried/package.json",
      packageJson: { name: "tried", version: "1.0.0" },
      hasInternalTier,
    };

    // Given an Error, toThrow compares the whole message, while a plain string would also match a
    // part of it.
    const importIt = () => check?.(context, name);
    message ? expect(importIt).toThrow(new Error(message)) : expect(importIt).not.toThrow();
  },
);
