import { observer } from "mobx-react";
import type { KeyboardEvent } from "react";
import { navigatorNodeComponentInjectionToken } from "#catalog/navigator/contracts.ts";
import { navigatorItemDropDownMenuKind } from "#catalog/navigator-items/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { onTrigger } from "#core/utilities/page/triggers.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import type { TreeNodeProps, TreeRowProps } from "#ui/components/tree/tree.tsx";
import { ClickableDiv } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { getPlaceInjectable, isItemEntity } from "../places.ts";
import { EntityRow } from "./entity-row.tsx";
import { ItemRow } from "./item-row.tsx";

/** A row with its menu. Its keys do what a click on it does. */
export const NavigatorRow = observer(
  ({ node, tree, attrs, innerRef, children }: TreeRowProps<Entity>) => {
    const place = useInject(getPlaceInjectable)(node.value);

    return (
      <ClickableDiv
        {...attrs}
        ref={innerRef}
        className="NavigatorRow"
        $dropDownMenu={dropDownMenu(navigatorItemDropDownMenuKind, {
          openOn: "right-click",
          data: { ...place, name: node.value.metadata.name, entity: node.value },
        })}
        onFocus={() => tree.isFocused(node.id) || tree.focus(node.id)}
        onKeyDown={clickContentOnTrigger}
      >
        {children}
      </ClickableDiv>
    );
  },
);

const clickContentOnTrigger = (event: KeyboardEvent<HTMLElement>) => {
  const { target, currentTarget } = event;

  if (target === currentTarget) {
    onTrigger(event, () => {
      event.preventDefault();
      currentTarget.querySelector<HTMLElement>("[data-navigator-node]")?.click();
    });
  }
};

/** What stands in a row: drawn by the kind of its item or entity, or as most entities are. */
export const NavigatorNodeContent = observer(({ node, tree, style }: TreeNodeProps<Entity>) => {
  const { kind } = node.value;
  const [Contributed] = useInject(computedInjectManyInjectionToken)(
    navigatorNodeComponentInjectionToken.for(kind),
  ).get();

  return (
    <div className="NavigatorNode" style={style}>
      <ContributionErrorBoundary
        surface="navigator-node"
        id={kind}
        Contribution={Contributed ?? (isItemEntity(node.value) ? ItemRow : EntityRow)}
        contributionProps={{ node, tree }}
      />
    </div>
  );
});

export const navigatorRowStylesheet = asStylesheet({
  id: "catalog/navigator/rows",
  css: `
.NavigatorRow {
  color: var(--sidebarSubmenuActiveColor);
  outline: none;

  &:is(:hover, [aria-selected="true"]) { background: var(--sidebarItemHoverBackground); }

  &:focus-within {
    background: color-mix(in srgb, var(--primary) 18%, transparent);
    box-shadow: inset 0 0 0 1px var(--primary);
  }

  .hoverCommands { display: none; align-items: center; gap: 4px; }
  &:hover .hoverCommands, .hoverCommands:focus-within { display: flex; }
}

.NavigatorNode { height: 100%; }

.NavigatorNodeContainer {
  display: flex;
  align-items: center;
  gap: 4px;
  height: 100%;
  padding: 0 8px 0 4px;
  outline: none;
}
`,
});
