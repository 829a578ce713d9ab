/*
 * Draws each line of the navigator tree in two layers. NavigatorRow is the outer one, with the
 * focus, the keys, the hover state and the menu; NavigatorNodeContent is the inner one, with the
 * lines of the indent and the component chosen for the node. The outer layer reaches the inner by
 * its data-navigator-node attribute, so keys and mouse end in the same click handler. Whether a
 * row is examined travels down through a context, and the stylesheet at the end takes the indent
 * from a custom property set on each node.
 */
import { observer } from "mobx-react";
import { useRef, useState } from "react";
import {
  entityContextualDisplayNameInjectionToken,
  entityLineColorInjectionToken,
} from "#catalog/entities/contracts.ts";
import {
  type NavigatorNode,
  type NavigatorNodeProps,
  navigatorNodeComponentInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { navigatorItemDropDownMenuKind } from "#catalog/navigator-items/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { onTrigger } from "#core/utilities/page/triggers.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { contextForRowIsExamined } from "#ui/components/navigator-items/hover-commands.tsx";
import type { TreeNodeProps, TreeRowProps } from "#ui/components/tree/tree.tsx";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { toVisibleColor } from "#ui/elements/visible-color.ts";
import { isNodeUnfoldedInjectable } from "../folder-clicks.ts";
import { getPlaceInjectable, isItemEntity } from "../places.ts";
import { navigatorSearchInjectable } from "../search.ts";
import { EntityRow } from "./entity-row.tsx";
import { ItemRow } from "./item-row.tsx";

/** A row with its menu. Its keys do what the mouse does. */
export const NavigatorRow = observer(
  ({ node, tree, attrs, innerRef, children }: TreeRowProps<Entity>) => {
    const place = useInject(getPlaceInjectable)(node.value);
    const { isMatch } = useInject(navigatorSearchInjectable);
    const isUnfolded = useInject(isNodeUnfoldedInjectable);
    const getName = useInject(entityContextualDisplayNameInjectionToken);
    // The element that carries the menu. It is needed to send the menu event to it from the row's
    // own handler.
    const content = useRef<HTMLDivElement>(null);
    // Together with the focus it makes up the context value below, so the row counts as examined
    // for mouse and keyboard users alike.
    const [isHovered, setIsHovered] = useState(false);

    return (
      <Div
        {...attrs}
        ref={innerRef}
        // Else what shows on hovered rows would be part of it.
        aria-label={getName(node.value)}
        // What was unfolded in a cluster shows only once that is connected again.
        aria-expanded={attrs["aria-expanded"] && isUnfolded(node)}
        className={cssNames("NavigatorRow", { highlighted: isMatch(node.id) })}
        // React tells of no entering when the row has come to the pointer in the place of another.
        onMouseOver={() => setIsHovered(true)}
        onMouseLeave={() => setIsHovered(false)}
        onFocus={() => tree.isFocused(node.id) || tree.focus(node.id)}
        onKeyDown={(event) => {
          const { target, currentTarget } = event;
          // Finds the element made by NavigatorNodeContainer. A contributed row without one gives
          // null, and the optional calls below then do nothing.
          const clickable = currentTarget.querySelector<HTMLElement>("[data-navigator-node]");

          // A key pressed inside the container, as on an icon or in a name input, belongs to that
          // element. Only keys from outside it, usually from the focused row, become a click.
          if (!clickable?.contains(target as Element)) {
            // A real click on the container, so it also runs the move to the cluster and whatever
            // the row's type does on click.
            onTrigger(event, () => clickable?.click());
          }
        }}
        onContextMenu={(event) => {
          // The key for the menu, which the browser aims at what has the focus.
          if (event.target === event.currentTarget) {
            // Suppresses the browser's own menu for the event that is replaced below.
            event.preventDefault();
            const { left, bottom } = event.currentTarget.getBoundingClientRect();
            // Sent to the inner element at the row's bottom left corner: a row with left 0 and
            // bottom 48 opens its menu at (0, 48). The event bubbles back up to this handler, but
            // its target is then the inner element, so the check above fails and it isn't sent
            // again.
            content.current?.dispatchEvent(
              new MouseEvent("contextmenu", { bubbles: true, clientX: left, clientY: bottom }),
            );
          }
        }}
      >
        <ClickableDiv
          ref={content}
          $height="full"
          tabIndex={-1}
          $dropDownMenu={dropDownMenu(navigatorItemDropDownMenuKind, {
            openOn: "right-click",
            data: { ...place, name: node.value.metadata.name, entity: node.value },
          })}
        >
          <contextForRowIsExamined.Provider value={isHovered || tree.isFocused(node.id)}>
            {children}
          </contextForRowIsExamined.Provider>
        </ClickableDiv>
      </Div>
    );
  },
);

/** The indent of each level of the tree, in pixels. */
export const indentStep = 16;

/** The middle of the sign by which a row tells whether it is open, in pixels. */
const middleOfIndicator = 14;

/** Lead from what lies around a node to its row. Those of clusters are in the colour of the cluster. */
const IndentLines = observer(({ node, tree }: NavigatorNodeProps) => {
  const getColor = useInject(entityLineColorInjectionToken);
  const ancestors: NavigatorNode[] = [];

  // Climbs from the parent upwards, nearest first, until the tree knows no node for an id. A node
  // at the top gets no lines.
  for (let above = tree.getById(node.parentId); above; above = tree.getById(above.parentId)) {
    ancestors.push(above);
  }

  // The level is the ancestor's, not the node's, which puts each line under that ancestor's sign:
  // level 0 gives 0 * 16 + 14 = 14 pixels, level 2 gives 46.
  return ancestors.map(({ id, level, value }) => {
    // Without a colour the inline background stays unset and the stylesheet's border colour
    // applies. Such lines show only while the navigator is hovered; coloured ones stay.
    const color = getColor(value);

    return (
      <span
        key={id}
        className={cssNames("IndentLine", { colored: color })}
        style={{
          left: level * indentStep + middleOfIndicator,
          background: color && toVisibleColor(color),
        }}
      />
    );
  });
});

/** The content of a row: drawn by the kind of its item or entity, or as most entities are. */
export const NavigatorNodeContent = observer(({ node, tree, style }: TreeNodeProps<Entity>) => {
  const { kind } = node.value;
  // A component registered for the kind wins, and the first one is taken. Only without one does it
  // matter whether the node is an item or an entity.
  const [Contributed] = useInject(computedInjectManyInjectionToken)(
    navigatorNodeComponentInjectionToken.for(kind),
  ).get();

  // Repeats the tree's padding as --indent so that the container can stretch back over it. With
  // 32px, its margin is -32px and its left padding 36px, so the content starts 4px after the
  // indent while the whole width takes clicks.
  return (
    <div
      className="NavigatorNode"
      style={{ ["--indent" as string]: `${style.paddingLeft}px`, ...style }}
    >
      <IndentLines node={node} tree={tree} />
      <ContributionErrorBoundary
        surface="navigator-node"
        id={kind}
        Contribution={Contributed ?? (isItemEntity(node.value) ? ItemRow : EntityRow)}
        contributionProps={{ node, tree }}
      />
    </div>
  );
});

/**
 * The order of the background rules matters: they weigh the same, so the later one wins, with
 * focus over a search match and a match over hover or selection. The indent lines let the pointer
 * through, or they would swallow clicks meant for the container beneath.
 */
export const navigatorRowStylesheet = asStylesheet({
  id: "catalog/navigator/rows",
  css: `
.NavigatorRow {
  color: var(--sidebarSubmenuActiveColor);

  /* The row itself shows that it has the focus, wherever in it a click has put that. */
  &, [tabindex="-1"] { outline: none; }

  &:is(:hover, [aria-selected="true"]) { background: var(--sidebarItemHoverBackground); }

  &.highlighted { background: color-mix(in srgb, var(--primary) 9%, transparent); }

  /* Its menu has the focus while it is open. */
  &:focus-within, > [data-shows-menu] {
    background: color-mix(in srgb, var(--primary) 18%, transparent);
    box-shadow: inset 0 0 0 1px var(--primary);
  }

  /* Can be reached by the keyboard also while it does not show. */
  &:not(:hover) .NavigatorHoverCommands:not(:focus-within) { position: absolute; right: 0; opacity: 0; }
}

.NavigatorNameInput {
  flex: 1;
  min-width: 0;
  height: 20px;
  padding: 0 4px;
  border: 1px solid var(--primary);
  border-radius: 2px;
  background: var(--inputControlBackground);
  color: inherit;
}

.NavigatorNode { height: 100%; }

.IndentLine {
  position: absolute;
  top: 0;
  width: 1px;
  height: 100%;
  background: var(--borderColor);
  pointer-events: none;

  .Navigator:not(:hover) &:not(.colored) { display: none; }
}

/* Covers the indent, too, so that a click there does the same. */
.NavigatorNodeContainer {
  display: flex;
  align-items: center;
  gap: 4px;
  height: 100%;
  margin-left: calc(-1 * var(--indent));
  padding: 0 8px 0 calc(4px + var(--indent));
}
`,
});
