/*
 * Draws the bar with its fixed number of slots and lets the user rearrange items by dragging.
 * Hotbar renders a Slot per number, Slot finds the entry for its number in the current bank, and
 * Item finds the component that the item's kind has registered. That component wraps its content
 * in HotbarItemFrame, which is implemented here and makes the item draggable and gives it its
 * menu. A drop calls move of the shared state, and the slots follow as observers.
 */
import { range } from "es-toolkit";
import { observer } from "mobx-react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { PushPinIcon } from "#ui/components/icons/named-icons.tsx";
import {
  getDraggableContext,
  itemBeingDraggedInjectionToken,
} from "#ui/elements/drag/dragged-items.ts";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { rootLayoutLeftComponentInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  type HotbarItem,
  HotbarItemFrame,
  hotbarItemComponentInjectionToken,
  hotbarItemMenuKind,
  parseHotbarItemKindId,
} from "../contracts.ts";
import { BankSwitch } from "./bank-switch.tsx";
import { hotbarIsHighlightedInjectable } from "./operations.ts";
import { hotbarInjectable, slotCount } from "./state.ts";

/**
 * One context for the whole module: the frame drags with it, the slots accept drops with it, and
 * the bar asks it whether a drag is going on. All three have to use this same object to be about
 * the same items.
 */
const draggedItems = getDraggableContext<HotbarItem>();

const Hotbar = observer(() => {
  const { isShown, entriesOfBank } = useInject(hotbarInjectable);
  const isHighlighted = useInject(hotbarIsHighlightedInjectable).get();
  // Drives only a class name, by which the stylesheet makes empty slots visible as drop targets
  // during a drag.
  const isDragging = useInject(itemBeingDraggedInjectionToken)(draggedItems).get() !== undefined;

  // When the bar is hidden, false is rendered, so the element is gone from the page and not just
  // invisible.
  return (
    isShown.get() && (
      <aside
        className={cssNames("Hotbar", { highlighted: isHighlighted, isDragging })}
        aria-label="Hotbar"
      >
        {entriesOfBank.get().length === 0 && (
          <PushPinIcon
            $size="m"
            $color="textMuted"
            $tooltip={{ contentText: "Pin clusters here from the navigator", position: "right" }}
          />
        )}
        <div className="slots">
          {range(slotCount).map((slotNumber) => (
            <Slot key={slotNumber} slotNumber={slotNumber} />
          ))}
        </div>
        <BankSwitch />
      </aside>
    )
  );
});

const Slot = observer(({ slotNumber }: { readonly slotNumber: number }) => {
  const { entriesOfBank, currentBankId, move } = useInject(hotbarInjectable);
  // Entries carry their slot number and needn't be sorted or complete. For a number that no entry
  // has, this is undefined and the slot stays empty.
  const entry = entriesOfBank.get().find(({ slot }) => slot.slotNumber === slotNumber);

  // The bank is read when the drop happens, not when the slot is rendered. The key joins kind and
  // id because ids are unique only within a kind; when another item takes the slot, React mounts a
  // new component instead of reusing the old one's state.
  return (
    <Div
      $className="slot"
      $droppable={draggedItems.droppable((item) =>
        move(item, { slotNumber, pageId: currentBankId.get() }),
      )}
    >
      {entry && <Item key={`${entry.item.kind}:${entry.item.id}`} item={entry.item} />}
    </Div>
  );
});

const Item = observer(({ item }: { readonly item: HotbarItem }) => {
  // Splits the stored id back into what the tokens are made of: "bookmarks:bookmark" gives the
  // kind "bookmark" and the scope "bookmarks".
  const { kind, scopeIds } = parseHotbarItemKindId(item.kind);
  // Injected reactively, so an item whose kind is registered or removed while the application runs
  // changes between its own component and the bare frame. With nothing registered, Component is
  // undefined.
  const [Component] = useInject(computedInjectManyInjectionToken)(
    hotbarItemComponentInjectionToken.for(kind).for(scopeIds),
  ).get();

  // The boundary surrounds each item by itself, so an error thrown while rendering one contributed
  // component doesn't take down the rest of the bar.
  return Component ? (
    <ContributionErrorBoundary
      surface="hotbar-item"
      id={item.kind}
      Contribution={Component}
      contributionProps={{ item }}
    />
  ) : (
    // Its extension may come back. Until then the user can take the item out.
    <HotbarItemFrame item={item} />
  );
});

export const hotbarItemFrame = getInjectableComponent2({
  id: "hotbar-item-frame-component",
  injectionToken: HotbarItemFrame,
  // The item is handed to the menu as data, which lets each menu row decide by its kind whether to
  // appear. A tabIndex of -1 keeps the frame out of the Tab order while it can still be focused by
  // script or a click.
  Component: ({ item, children }) => (
    <ClickableDiv
      $className="HotbarItemFrame"
      tabIndex={-1}
      $draggable={draggedItems.draggable(item)}
      $dropDownMenu={dropDownMenu(hotbarItemMenuKind, { openOn: "right-click", data: item })}
    >
      {children}
    </ClickableDiv>
  ),
});

export const hotbarInRootLayoutInjectable = getInjectable({
  id: "hotbar-in-root-layout",
  injectionToken: rootLayoutLeftComponentInjectionToken,
  // Returns the component itself, not an element, and leaves the rendering to the root layout.
  // Being an observer, it follows isShown on its own.
  instantiate: () => Hotbar,
});

/**
 * Two rules rest on `:empty`: a slot without an item gets a background during a drag, and a frame
 * without children gets a dashed outline. Any extra node rendered into either, even a space, would
 * switch them off. The list of slots may shrink and scroll, thanks to min-height: 0, so in a low
 * window the bank switch below it keeps its place.
 */
export const hotbarStylesheet = asStylesheet({
  id: "catalog/hotbar",
  css: `
.Hotbar {
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 8px;
  grid-area: left;
  width: 48px;
  min-height: 0;
  padding: 8px 0;
  border-right: 1px solid var(--borderColor);
  background: var(--clusterMenuBackground);
  transition: background-color 300ms;

  &.highlighted { background: color-mix(in srgb, var(--primary) 25%, var(--clusterMenuBackground)); }

  > .slots {
    display: flex;
    flex: 1;
    flex-direction: column;
    gap: 8px;
    min-height: 0;
    overflow: hidden auto;
    scrollbar-width: none;

    > .slot {
      flex: none;
      width: 32px;
      height: 32px;
      border-radius: 4px;

      /* Empty ones are of use only to who has something to put there. */
      .isDragging > * > &:empty { background: var(--clusterMenuCellBackground); }
    }
  }
}

.HotbarItemFrame {
  width: 100%;
  height: 100%;
  border-radius: 4px;

  &:empty { border: 1px dashed var(--clusterMenuCellOutline); }
}
`,
});
