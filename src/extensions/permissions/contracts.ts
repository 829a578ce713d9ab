import type { IComputedValue } from "mobx";
import type { ComponentType, ReactNode } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { Di2 } from "#core/container/di.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
} from "#core/container/injection-token.ts";

// What extensions may do beyond drawing, as the user is shown and asked. Each part is brought by the feature
// that grants it.

/** The names of the extensions that ask for something of a part. */
type ExtensionsAsking = IComputedValue<readonly string[]>;

type ExtensionPermissionsPart = {
  readonly id: string;
  readonly orderNumber: number;
  /** Shows the part for all extensions. */
  readonly Component: ComponentType;
  /** Shows the part for one extension. */
  readonly OfExtension: ComponentType<{ readonly extensionName: string }>;
  readonly extensionsAsking: ExtensionsAsking;
};

export const extensionPermissionsPartInjectionToken = getInjectionToken2<
  () => ExtensionPermissionsPart
>({ id: "extension-permissions-part", cardinality: "zero-or-many" })();

export const getExtensionPermissionsPartInjectableBunch = ({
  extensionsAsking,
  ...part
}: Omit<ExtensionPermissionsPart, "extensionsAsking"> & {
  readonly extensionsAsking: (di: Di2<AnyToken>) => ExtensionsAsking;
}) =>
  getInjectableBunch({
    part: getInjectable2({
      id: `extension-permissions-part-${part.id}`,
      injectionToken: extensionPermissionsPartInjectionToken,
      instantiate: (di) => {
        const asking = extensionsAsking(di);

        return () => ({ ...part, extensionsAsking: asking });
      },
    }),
  });

/** The permissions of one extension inside a part. */
export const ExtensionPermissionsOfExtension = getInjectionTokenComponent2<{
  readonly extensionName: string;
  readonly actions?: readonly {
    readonly id: string;
    readonly Icon: ComponentType;
    readonly tooltip: string;
    readonly onClick: () => unknown;
  }[];
  readonly children?: ReactNode;
}>({ id: "extension-permissions-of-extension" })();

/** All parts. */
export const ExtensionPermissions = getInjectionTokenComponent2<object>({
  id: "extension-permissions",
})();

export const extensionAsksForPermissionsReactiveInjectionToken = getServiceInjectionToken<
  (extensionName: string) => IComputedValue<boolean>
>("extension-asks-for-permissions-reactive");

export const extensionAsksForPermissionsInjectionToken = getServiceInjectionToken<
  (extensionName: string) => boolean
>("extension-asks-for-permissions");

/** Gives the focus to a permission, written `<extension name>: <permission>`. */
export const navigateToExtensionPermissionsInjectionToken = getInjectionToken2<
  () => (permission?: string) => unknown
>({ id: "navigate-to-extension-permissions", cardinality: "zero-or-one" })();

export const focusedExtensionPermissionReactiveInjectionToken = getInjectionToken2<
  () => IComputedValue<string | undefined>
>({ id: "focused-extension-permission-reactive", cardinality: "zero-or-one" })();

export const focusedExtensionPermissionInjectionToken = getInjectionToken2<
  () => string | undefined
>({ id: "focused-extension-permission", cardinality: "zero-or-one" })();
