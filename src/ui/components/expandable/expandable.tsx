/*
 * Shows or hides content by a state that is looked up under a storage key. Trigger and content
 * share nothing but that key, so they can be placed apart from each other, and those with equal
 * keys open and close together.
 */
import { observer } from "mobx-react";
import type { ComponentType, ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { expandableIsExpandedInjectionToken, expandableToggleInjectionToken } from "./contracts.ts";

type TriggerProps = { readonly isExpanded: boolean; readonly toggle: () => void };

/** Draws what shows and hides the content of the same key, also elsewhere. */
export const ExpandableTrigger = observer(
  ({
    storageKey,
    children,
  }: {
    readonly storageKey: string;
    readonly children: (props: TriggerProps) => ReactNode;
  }) => {
    const isExpanded = useInject(expandableIsExpandedInjectionToken, storageKey).get();
    const toggle = useInject(expandableToggleInjectionToken, storageKey);

    return children({ isExpanded, toggle });
  },
);

/**
 * Takes a function so that nothing is built while collapsed. Collapsing unmounts the content, and
 * with it the local state of its components.
 */
export const ExpandableContent = observer(
  ({ storageKey, children }: { readonly storageKey: string; readonly children: () => ReactNode }) =>
    useInject(expandableIsExpandedInjectionToken, storageKey).get() && children(),
);

/** `<Expandable storageKey="mcp-clients" Trigger={Heading}>{() => <Clients />}</Expandable>` */
export const Expandable = ({
  storageKey,
  Trigger,
  children,
}: {
  readonly storageKey: string;
  /**
   * Rendered as a component, so it may use hooks. Its identity should last, since a new function
   * at each render would be remounted.
   */
  readonly Trigger: ComponentType<TriggerProps>;
  readonly children: () => ReactNode;
}) => (
  <>
    <ExpandableTrigger storageKey={storageKey}>
      {(props) => <Trigger {...props} />}
    </ExpandableTrigger>
    <ExpandableContent storageKey={storageKey}>{children}</ExpandableContent>
  </>
);
