/*
 * Takes the items of a token from the container and renders each in an error boundary of its own,
 * in an order that holds still while the user points at them.
 */
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import type { Alias } from "#core/container/alias.ts";
import { useUnmovedContributions } from "#core/container/components/use-contributions.ts";
import type { Ordered } from "#core/utilities/contributions/order.ts";
import { ContributionErrorBoundary } from "./contribution-error-boundary.tsx";

type ContributedItem<Props> = Ordered & { readonly Component: ComponentType<Props> };

/**
 * Shows the visible items of a token in their order, each by itself, so that one which fails leaves the others:
 *
 *     <ContributedItems surface="status-bar-item" token={statusBarItemInjectionToken} />
 */
export const ContributedItems = observer(
  <Props extends object, Parameters extends readonly unknown[] = readonly []>({
    surface,
    token,
    parameters,
    itemProps,
  }: {
    readonly surface: string;
    readonly token: Alias<(...parameters: Parameters) => ContributedItem<Props>>;
    readonly itemProps: Props;
  } & ([] extends Parameters
    ? { readonly parameters?: Parameters }
    : { readonly parameters: Parameters })) => {
    // Gives the items together with handlers, which have to be on an element around all of them.
    // Without `parameters` the token is asked with none.
    const [items, handlers] = useUnmovedContributions(token, ...((parameters ?? []) as never));

    // With no items this is `false`, for which React renders nothing, not even the surrounding
    // element. `display: contents` gives that element no box, so the items are laid out as if they
    // were directly in the parent, while events still bubble through it to the handlers. The `id`
    // as key lets an item keep its state when others join before it.
    return (
      items.length > 0 && (
        <div style={{ display: "contents" }} {...handlers}>
          {items.map(({ id, Component }) => (
            <ContributionErrorBoundary
              key={id}
              surface={surface}
              id={id}
              Contribution={Component}
              contributionProps={itemProps}
            />
          ))}
        </div>
      )
    );
  },
);
