/*
 * Supplies the building blocks that the rows are put together from, each registered under its
 * token from the contracts. The container handles the click and the wrapper adds the sign for
 * open, closed, loading or leaf in front of the content. Icons come from registrations that are
 * filtered by the node's entity, each inside its own error boundary. The drilling buttons hand
 * their clicks to the injected functions.
 */
import { observer } from "mobx-react";
import {
  type NavigatorIconRegistration,
  type NavigatorNode,
  navigatorLeftIconRegistrationInjectionToken,
  navigatorRightIconRegistrationInjectionToken,
  navigatorRightIconWhenExaminingRegistrationInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { matchingRegistrationFor } from "#kube/entities/contracts.ts";
import { ZoomOutIcon } from "#ui/components/icons/named-icons.tsx";
import {
  NavigatorBranchIndicator,
  NavigatorDrillDownButton,
  NavigatorItemActions,
  NavigatorItemIcon,
  NavigatorLeafIndicator,
  NavigatorLoadingIndicator,
} from "#ui/components/navigator-items/navigator-items.tsx";
import { ClickableDiv } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { moveToClusterOfInjectable } from "../current-cluster.ts";
import { drillDownInjectable, drillOutInNavigatorInjectable } from "../drilling.ts";
import { isNodeUnfoldedInjectable } from "../folder-clicks.ts";
import { openEntityInjectable } from "../opening.ts";
import {
  CollapsedTreeIndicator,
  DrillDownIcon,
  DrillOutButton,
  LeafIndicator,
  LeftIconContainer,
  LoadingIndicator,
  NavigatorIconLeft,
  NavigatorIconRight,
  NavigatorIconRightWhenExamining,
  NavigatorNodeContainer,
  NavigatorNodeWrapperComponent,
  OpenTreeIndicator,
  RightIconContainer,
} from "./contracts.ts";

/**
 * The data-navigator-node attribute is more than a marker: NavigatorRow finds this element by it
 * to turn keys into clicks. The tree is taken out of the props so that it doesn't reach the
 * element. The other props are spread late and may override the role or tab index, but not the
 * class names, which are merged after them.
 */
export const navigatorNodeContainer = getInjectableComponent2({
  id: "navigator-node-container-component",
  injectionToken: NavigatorNodeContainer,
  // The row around it has the role and the place in the order of tabs.
  Component: ({ node, tree: _, $className, $onClick, ...props }) => {
    const moveToClusterOf = useInject(moveToClusterOfInjectable);

    return (
      <ClickableDiv
        role="presentation"
        tabIndex={-1}
        data-navigator-node={node.id}
        $onClick={(event) => {
          // The move to the node's cluster comes before the row's own handler, so that handler
          // starts after the call. It happens even when a row passes no $onClick.
          moveToClusterOf(node.value);

          // Passes the handler's result on, such as what activating an item returns.
          return $onClick?.(event);
        }}
        {...props}
        $className={["NavigatorNodeContainer", $className]}
      />
    );
  },
});

/**
 * The container with the indicator as its first child. Rows that draw no indicator use the
 * container directly, as ItemRow does.
 */
export const navigatorNodeWrapper = getInjectableComponent2({
  id: "navigator-node-wrapper-component",
  injectionToken: NavigatorNodeWrapperComponent,
  Component: ({ children, ...props }) => (
    <NavigatorNodeContainer {...props}>
      <Indicator node={props.node} />
      {children}
    </NavigatorNodeContainer>
  ),
});

/** Tells whether a row can be opened, and is. */
const Indicator = observer(({ node }: { readonly node: NavigatorNode }) => {
  // Tracks nodes whose opening is under way, which adds to the loading flag that the entity itself
  // carries.
  const { isBeingOpened } = useInject(openEntityInjectable);
  const isUnfolded = useInject(isNodeUnfoldedInjectable);

  // Comes first, so a leaf never shows the loading sign, even while its entity is loading.
  if (node.value.subKind === "leaf") {
    return <LeafIndicator />;
  }

  // Either reason is enough, and both win over open or closed, so a branch shows its arrow only
  // once loading is over.
  if (node.value.metadata.isLoading || isBeingOpened(node.id)) {
    return <LoadingIndicator />;
  }

  // Asks the same function that NavigatorRow uses for aria-expanded, so the sign and what
  // assistive technology hears rest on one answer.
  return isUnfolded(node) ? (
    <OpenTreeIndicator id={node.id} />
  ) : (
    <CollapsedTreeIndicator id={node.id} />
  );
});

/**
 * The id that Indicator passes is not used here; it is there for a component that replaces this
 * one under the token.
 */
export const openTreeIndicator = getInjectableComponent2({
  id: "navigator-open-tree-indicator-component",
  injectionToken: OpenTreeIndicator,
  Component: () => <NavigatorBranchIndicator isOpen />,
});

export const collapsedTreeIndicator = getInjectableComponent2({
  id: "navigator-collapsed-tree-indicator-component",
  injectionToken: CollapsedTreeIndicator,
  Component: () => <NavigatorBranchIndicator isOpen={false} />,
});

export const leafIndicator = getInjectableComponent2({
  id: "navigator-leaf-indicator-component",
  injectionToken: LeafIndicator,
  Component: NavigatorLeafIndicator,
});

/**
 * Stands in the place of the open or closed sign, as Indicator returns one sign at a time.
 */
export const loadingIndicator = getInjectableComponent2({
  id: "navigator-loading-indicator-component",
  injectionToken: LoadingIndicator,
  Component: () => <NavigatorLoadingIndicator />,
});

export const leftIconContainer = getInjectableComponent2({
  id: "navigator-left-icon-container-component",
  injectionToken: LeftIconContainer,
  Component: NavigatorItemIcon,
});

export const rightIconContainer = getInjectableComponent2({
  id: "navigator-right-icon-container-component",
  injectionToken: RightIconContainer,
  Component: NavigatorItemActions,
});

/** Shows the icons that are registered for the kind of the node's entity. */
const getIcons = (
  id: string,
  component: typeof NavigatorIconLeft,
  token: InjectionToken<NavigatorIconRegistration>,
  maximum = Number.POSITIVE_INFINITY,
) =>
  getInjectableComponent2({
    id: `${id}-component`,
    injectionToken: component,
    Component: observer(({ node }: { readonly node: NavigatorNode }) =>
      useInject(computedInjectManyInjectionToken)(token)
        .get()
        .filter(matchingRegistrationFor(node.value))
        .slice(0, maximum)
        .map(({ Icon }, index) => (
          <ContributionErrorBoundary
            key={index}
            surface={id}
            id={node.value.kind}
            Contribution={Icon}
            contributionProps={{ entity: node.value }}
          />
        )),
    ),
  });

/**
 * The limit of 1 applies after filtering. If three icons are registered and the second and third
 * match the entity, the second is shown.
 */
export const navigatorIconLeft = getIcons(
  "navigator-icon-left",
  NavigatorIconLeft,
  navigatorLeftIconRegistrationInjectionToken,
  1,
);

/**
 * Without a limit the slice runs to infinity and keeps each matching icon, in the order the
 * registrations arrive.
 */
export const navigatorIconRight = getIcons(
  "navigator-icon-right",
  NavigatorIconRight,
  navigatorRightIconRegistrationInjectionToken,
);

/**
 * Kept apart from the right icons above because EntityRow puts these inside its hover commands,
 * while those stay outside.
 */
export const navigatorIconRightWhenExamining = getIcons(
  "navigator-icon-right-when-examining",
  NavigatorIconRightWhenExamining,
  navigatorRightIconWhenExaminingRegistrationInjectionToken,
);

export const drillDownIcon = getInjectableComponent2({
  id: "navigator-drill-down-icon-component",
  injectionToken: DrillDownIcon,
  // Needs the id alone, so a row can offer it without handing over its node.
  Component: ({ nodeId }) => {
    const drillDown = useInject(drillDownInjectable);

    return <NavigatorDrillDownButton $onClick={() => drillDown(nodeId)} />;
  },
});

export const drillOutButton = getInjectableComponent2({
  id: "navigator-drill-out-button-component",
  injectionToken: DrillOutButton,
  // Ignores the node that rows pass: drilling out is not tied to one, and the tooltip promises
  // everything.
  Component: () => {
    const drillOut = useInject(drillOutInNavigatorInjectable);

    return (
      <ZoomOutIcon
        $size="m"
        $interactive
        $tooltip={{ contentText: "Show everything", position: "right" }}
        $onClick={drillOut}
      />
    );
  },
});
