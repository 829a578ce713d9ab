/*
 * Draws the bar of controls above a sub-window's content. It takes the contributed items, keeps
 * those meant for this kind of window, and lays them out on two sides, each item in its own error
 * boundary with the window's id and params as props.
 */
import { observer } from "mobx-react";
import { useUnmovedContributions } from "#core/container/components/use-contributions.ts";
import type { SubWindowContentProps } from "#shell/sub-windows/kinds/contracts.ts";
import { subWindowHeaderBarItemInjectionToken } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { subWindowTitleBarGeometry } from "#shell/windows/contracts.ts";
import { Div, Header } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";

/**
 * Both sides are always drawn when there is a bar, even if one is empty. With controls on the
 * right alone, the empty left side is what lets "space-between" push them to the right edge.
 */
const sides = ["left", "right"] as const;
const { height, padding } = subWindowTitleBarGeometry;
const line = { width: "xxs", color: "grey60" } as const;

/** The controls of a sub-window. The system draws its title and buttons, so there is no bar without controls. */
export const HeaderBar = observer(
  ({ kindId, ...content }: SubWindowContentProps & { readonly kindId: string }) => {
    // The hook has to run before the early return below, as React needs the same hooks in each
    // render.
    const [allItems, handlers] = useUnmovedContributions(subWindowHeaderBarItemInjectionToken);
    // An item without a kind id belongs to every kind. With kind "pods:logs", an item for
    // "pods:shell" is left out.
    const items = allItems.filter((item) => item.kindId === undefined || item.kindId === kindId);

    if (items.length === 0) {
      return null;
    }

    return (
      <Header
        $flex={{ horizontalAlign: "space-between" }}
        $flexChild="fixed"
        $border={{ top: line, bottom: line }}
        style={{ height, paddingInline: padding }}
        {...handlers}
      >
        {sides.map((side) => (
          <Div key={side} $flex={{ verticalAlign: "center", gap: "xs" }}>
            {items
              .filter((item) => item.side === side)
              .map(({ id, Component }) => (
                <ContributionErrorBoundary
                  key={id}
                  surface="sub-window-header-bar-item"
                  id={id}
                  Contribution={Component}
                  contributionProps={content}
                />
              ))}
          </Div>
        ))}
      </Header>
    );
  },
);
