/*
 * Gathers the permission parts that features contribute and shows them as one block on the
 * extensions page of the preferences. The sorted list of parts is the common source: the block,
 * the list inside it and the question whether an extension asks for something all read it. A
 * single observable box holds the focused permission; navigation writes it and then opens the
 * page, where the entry of the extension it names unfolds. The components are observers, so
 * changes in the parts, the asking names or the focus redraw them.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, useEffect, useState } from "react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { type Log, logErrorInjectionToken } from "#core/logging/contracts.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import {
  KeyboardArrowDownIcon,
  KeyboardArrowRightIcon,
} from "#ui/components/icons/named-icons.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { Button, Div, P } from "#ui/elements/elements.ts";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import {
  extensionsPreferencePageItemToken,
  extensionsPreferencePageKind,
  getPreferencePageItemInjectable,
  showPreferencesInjectionToken,
} from "#workspace/preferences/contracts.ts";
import {
  ExtensionPermissions,
  ExtensionPermissionsOfExtension,
  extensionAsksForPermissionsInjectionToken,
  extensionAsksForPermissionsReactiveInjectionToken,
  extensionPermissionsPartInjectionToken,
  focusedExtensionPermissionInjectionToken,
  focusedExtensionPermissionReactiveInjectionToken,
  navigateToExtensionPermissionsInjectionToken,
} from "../contracts.ts";

/** The parts of what may be granted, in their order. */
export const permissionPartsInjectable = make("extension-permission-parts", (di) => {
  const parts = di.inject(computedInjectManyInjectionToken)(extensionPermissionsPartInjectionToken);

  // Sorting happens inside the computed, so a part that is added or removed later also lands in
  // its place, and readers need not sort.
  return computed(() => orderByOrderNumber(parts.get()));
});

export const extensionAsksForPermissionsReactiveInjectable = provide(
  extensionAsksForPermissionsReactiveInjectionToken,
  (di) => {
    const parts = di.inject(permissionPartsInjectable);

    // Follows the list of parts as well as the names within them. `some` stops at the first part
    // that lists the extension, so MobX tracks later parts only while the earlier ones do not list
    // it.
    return (extensionName): IComputedValue<boolean> =>
      computed(() =>
        parts.get().some(({ extensionsAsking }) => extensionsAsking.get().includes(extensionName)),
      );
  },
);

/**
 * Answers with the value at the moment of the call. Code that must hear of changes takes the
 * reactive token instead, unless it already runs inside a MobX reaction.
 */
export const extensionAsksForPermissionsInjectable = provide(
  extensionAsksForPermissionsInjectionToken,
  (di) => (extensionName) =>
    di.inject(extensionAsksForPermissionsReactiveInjectionToken)(extensionName).get(),
);

/**
 * Holds `undefined` until something is focused. The two focus tokens below only read it, and
 * writing goes through navigation.
 */
export const focusedPermissionInjectable = make("focused-extension-permission-state", () =>
  observable.box<string | undefined>(undefined),
);

export const focusedExtensionPermissionReactiveInjectable = provide(
  focusedExtensionPermissionReactiveInjectionToken,
  (di) => {
    const focused = di.inject(focusedPermissionInjectable);

    return computed(() => focused.get());
  },
);

/**
 * Injects a plain value and not a function, so it has to be transient: a kept instance would go on
 * giving the permission that was focused at the first injection.
 */
export const focusedExtensionPermissionInjectable = getInjectable({
  id: "focused-extension-permission",
  injectionToken: focusedExtensionPermissionInjectionToken,
  lifecycle: { id: "transient" },
  instantiate: (di) => di.inject(focusedPermissionInjectable).get(),
});

export const navigateToExtensionPermissionsInjectable = provide(
  navigateToExtensionPermissionsInjectionToken,
  (di) => (permission) => {
    // Set before the preferences open, so that entries mounted by the opening already find the
    // focus. A call without a permission clears the former one.
    runInAction(() => di.inject(focusedPermissionInjectable).set(permission));

    return di.inject(showPreferencesInjectionToken)(extensionsPreferencePageKind);
  },
);

/** Shows a text in the place of a part that fails. The others stay. */
export const ExtensionPermissionsPartErrorBoundary = ({
  id,
  logError,
  children,
}: {
  readonly id: string;
  readonly logError: Log;
  readonly children: ReactNode;
}) => (
  <FailureBoundary
    onFailure={(error, { componentStack }) =>
      logError(`The extension permissions "${id}" failed to render`, error, componentStack)
    }
    renderFailure={() => <P $color="grey25">These permissions could not be shown.</P>}
  >
    {children}
  </FailureBoundary>
);

const AllPermissions = observer(() => {
  const parts = useInject(permissionPartsInjectable).get();
  const logError = useInject(logErrorInjectionToken);

  // Each part gets a boundary of its own, with the part's id in the log message to tell which one
  // failed.
  return parts.map(({ id, Component }) => (
    <ExtensionPermissionsPartErrorBoundary key={id} id={id} logError={logError}>
      <Component />
    </ExtensionPermissionsPartErrorBoundary>
  ));
});

export const ExtensionPermissionsComponent = getInjectableComponent2({
  id: "extension-permissions",
  injectionToken: ExtensionPermissions,
  Component: AllPermissions,
});

const OfExtension = observer(
  ({
    extensionName,
    actions = [],
    children,
  }: ComponentProps<typeof ExtensionPermissionsOfExtension>) => {
    const focused = useInject(focusedExtensionPermissionReactiveInjectionToken).get();
    // Starts folded. The children are mounted only while this is true, so state they keep
    // themselves is lost on folding.
    const [isOpen, setIsOpen] = useState(false);
    // The colon and the space belong to the match: `git-tools: read files` unfolds `git-tools`,
    // but not an extension named `git`. Without a focus the result is `undefined`, which the
    // comparison turns into false.
    const isFocused = focused?.startsWith(`${extensionName}: `) === true;
    const Arrow = isOpen ? KeyboardArrowDownIcon : KeyboardArrowRightIcon;
    const verb = isOpen ? "hide" : "show";

    // Runs on mounting and when `isFocused` changes, not on every render, so the user can fold the
    // entry again while the focus stays on it.
    useEffect(() => {
      if (isFocused) {
        setIsOpen(true);
      }
    }, [isFocused]);

    return (
      <Div $flex={{ direction: "vertical", gap: "xs" }}>
        <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
          <Button
            aria-expanded={isOpen}
            aria-label={`Extension: ${extensionName}, ${verb} its permissions`}
            $flex={{ verticalAlign: "center", gap: "xxs" }}
            $font={{ bold: true }}
            $tooltip={isOpen ? "Hide its permissions" : "Show its permissions"}
            $onClick={() => setIsOpen(!isOpen)}
          >
            <Arrow $size="m" />
            Extension: {extensionName}
          </Button>
          {actions.map(({ id, Icon, tooltip, onClick }) => (
            <Button
              key={id}
              aria-label={tooltip}
              $tooltip={tooltip}
              $onClick={() => void onClick()}
            >
              <Icon />
            </Button>
          ))}
        </Div>
        {isOpen && children}
      </Div>
    );
  },
);

export const ExtensionPermissionsOfExtensionComponent = getInjectableComponent2({
  id: "extension-permissions-of-extension",
  injectionToken: ExtensionPermissionsOfExtension,
  Component: OfExtension,
});

/**
 * Draws nothing while no part has an extension that asks. With two parts whose names are `[]` and
 * `["a"]`, the block appears.
 */
const PermissionsBlock = observer(
  () =>
    useInject(permissionPartsInjectable)
      .get()
      .some(({ extensionsAsking }) => extensionsAsking.get().length > 0) && (
      <SectionBlock>
        <SectionBlock.Title>Permissions</SectionBlock.Title>
        <SectionBlock.Content>
          <ExtensionPermissions />
        </SectionBlock.Content>
      </SectionBlock>
    ),
);

/**
 * Goes to the same page as the list of installed extensions, whose block has the order number 10.
 */
export const permissionsBlockInjectable = getPreferencePageItemInjectable(
  "extension-permissions-block",
  extensionsPreferencePageItemToken,
  { id: "permissions", orderNumber: 40, Component: PermissionsBlock, isForUserAlone: true },
);
