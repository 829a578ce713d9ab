import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { useContributions } from "#core/container/components/use-contributions.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import type { Ordered } from "#core/utilities/contributions/order.ts";
import { ContributionErrorBoundary } from "./contribution-error-boundary.tsx";

type ContributedItem<Props> = Ordered & { readonly Component: ComponentType<Props> };

/**
 * Shows the visible items of a token in their order, each by itself, so that one which fails leaves the others:
 *
 *     <ContributedItems surface="status-bar-item" token={statusBarItemInjectionToken} />
 */
export const ContributedItems = observer(
  <Props extends object>({
    surface,
    token,
    itemProps,
  }: {
    readonly surface: string;
    readonly token: InjectionToken2<() => ContributedItem<Props>>;
    readonly itemProps: Props;
  }) =>
    useContributions(token).map(({ id, Component }) => (
      <ContributionErrorBoundary
        key={id}
        surface={surface}
        id={id}
        Contribution={Component}
        contributionProps={itemProps}
      />
    )),
);
