/*
 * Builds one check for each of two package scopes, which throws when an extension imports a
 * specifier that the container has no fitting registration for. A public registration is enough
 * for every extension, an internal one counts only with the internal tier.
 */
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type ImportContext,
  importableDependencyInjectionToken,
  internalImportableDependencyInjectionToken,
  preImportCallbackForExtensionInjectionToken,
} from "../contracts.ts";

// An extension has copies of our packages among its own, which it was built with. They would make tokens that
// nobody else knows, so what the application doesn't serve of its scopes is refused.

const getImportGuard = (
  id: string,
  scope: string,
  getNewName: (specifier: string) => string | undefined = () => undefined,
) =>
  getInjectable2({
    id,
    injectionToken: preImportCallbackForExtensionInjectionToken.for(scope),
    instantiate: (di) => {
      // Asks by the exact specifier, so a registered package does not cover its subpaths. The
      // container is asked at each check, not once when the guard is made.
      const isPublic = (specifier: string) =>
        di.hasRegistrations(importableDependencyInjectionToken.for(specifier));

      return () =>
        ({ hasInternalTier }: ImportContext, specifier: string) => {
          const isAvailable =
            isPublic(specifier) ||
            (hasInternalTier &&
              di.hasRegistrations(internalImportableDependencyInjectionToken.for(specifier)));

          if (isAvailable) {
            return;
          }

          const newName = getNewName(specifier);
          const advice =
            newName && isPublic(newName)
              ? `It is now published as "${newName}". Rebuild the extension against it`
              : "Rebuild the extension against the extension APIs of this Ostrel version";

          throw new Error(`Tried to import "${specifier}", which is not available. ${advice}`);
        };
    },
  });

export const k8sostrelNamespaceImportCheckInjectable = getImportGuard(
  "k8sostrel-namespace-import-check",
  "@k8sostrel",
);

export const ostrelappNamespaceImportCheckInjectable = getImportGuard(
  "ostrelapp-namespace-import-check",
  "@ostrelapp",
  (specifier) => specifier.replace(/^@ostrelapp\//, "@k8sostrel/"),
);
