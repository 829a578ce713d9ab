/*
 * Draws the row of a navigator item with the component registered for the item's kind and scope.
 * The tree's node carries just an id here, with which the item's declaration, place and parent are
 * looked up in the item sources. The drawing runs inside an error boundary, so a failing
 * contribution costs its own content while the container, and with it the click, keeps working.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import type { NavigatorNodeProps } from "#catalog/navigator/contracts.ts";
import { navigatorItemComponentInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { type Log, logErrorInjectionToken } from "#core/logging/contracts.ts";
import { NavigatorItemLabel } from "#ui/components/navigator-items/navigator-items.tsx";
import { tellOthersOfContributionFailure } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import { activateInNavigatorInjectable } from "../activation.ts";
import { clickFolderInjectable } from "../folder-clicks.ts";
import { navigatorItemSourcesInjectable } from "../item-sources.ts";
import { NavigatorNodeContainer } from "./contracts.ts";

/** The row of an item, drawn by its kind. */
export const ItemRow = observer(({ node, tree }: NavigatorNodeProps) => {
  const { nodeOf } = useInject(navigatorItemSourcesInjectable);
  const computedInjectMany = useInject(computedInjectManyInjectionToken);
  const clickFolder = useInject(clickFolderInjectable);
  const activate = useInject(activateInNavigatorInjectable);
  const logError = useInject(logErrorInjectionToken);
  // The lookup follows the hooks above, which must run on each render, also on one that ends in
  // the early return below.
  const itemNode = nodeOf(node.id);

  // An id the sources don't know draws nothing, and the destructuring below relies on this check.
  if (!itemNode) {
    return null;
  }

  const { declaration, place, item, parentItem } = itemNode;
  // The token is narrowed twice, by kind and then by scope, and the first match is used. With no
  // match the container stays, empty but clickable.
  const [Component] = computedInjectMany(
    navigatorItemComponentInjectionToken.for(declaration.kind).for(declaration.scopeIds),
  ).get();

  return (
    <NavigatorNodeContainer
      node={node}
      tree={tree}
      $onClick={() => {
        // A folder goes through clickFolder and other items are selected; both are then activated.
        if (tree.isInternal(node)) {
          clickFolder(node);
        } else {
          tree.select(node.id);
        }

        // The result is returned because NavigatorNodeContainer passes it on to the clickable
        // element around the row.
        return activate(node.value);
      }}
    >
      <ContributedNavigatorItemErrorBoundary
        source={declaration.kindId}
        name={item.name}
        logError={logError}
      >
        {Component && (
          <Component {...place} item={item as never} parentItem={parentItem as never} />
        )}
      </ContributedNavigatorItemErrorBoundary>
    </NavigatorNodeContainer>
  );
});

/** Shows the name of an item whose row fails. */
export const ContributedNavigatorItemErrorBoundary = ({
  source,
  name,
  logError,
  children,
}: {
  /**
   * The id of the item's kind, not of the single item: it names the contribution in the log, in
   * the report to others and in the test attribute.
   */
  readonly source: string;
  readonly name: string;
  readonly logError: Log;
  readonly children: ReactNode;
}) => {
  const di = useDi();

  return (
    <FailureBoundary
      onFailure={(error, { componentStack }) => {
        // Logged before others are told, so the log has the error even if telling them throws.
        logError(
          `The navigator item contributed by "${source}" failed to render`,
          error,
          componentStack,
        );
        tellOthersOfContributionFailure(di, error, { surface: "navigator-item", id: source });
      }}
      renderFailure={() => (
        <NavigatorItemLabel data-contributed-navigator-item-failure-test={source}>
          {`${name} could not be shown`}
        </NavigatorItemLabel>
      )}
    >
      {children}
    </FailureBoundary>
  );
};
