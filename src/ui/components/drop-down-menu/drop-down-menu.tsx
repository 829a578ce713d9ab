/*
 * Draws an open drop-down menu from the rows that contributors give for its kind. Mounting asks
 * the contributors and enters the menu in the shared stack, and unmounting takes it out again.
 * Rows appear as soon as the first have arrived, and once there is nothing to show the menu calls
 * onClose. It can't remove itself, so whoever opened it has to stop rendering it then. A menu
 * opened from a row learns its parent through a context, from which the stack can tell what hangs
 * below what.
 */
import { observer } from "mobx-react";
import {
  type ComponentType,
  createContext,
  use,
  useEffect,
  useId,
  useMemo,
  useRef,
  useState,
} from "react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { leaveTypingOut } from "#desktop/page/dialogs/leave-typing-out.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  contextForFocusableItem,
  getKeyboardNavigableFocusableContext,
} from "#ui/elements/focus/focusable-contexts.ts";
import {
  contextForClosingDropDownMenu,
  DefaultDropDownMenuContainer,
  DropDownMenu,
  type DropDownMenuItem,
  type DropDownMenuKind,
  type DropDownMenuProps,
  dropDownMenuContainerComponentInjectionToken,
} from "./contracts.ts";
import { dropDownMenuItemsInjectable } from "./items.ts";
import { menuStackInjectable } from "./menu-stack.ts";

export const dropDownMenuContainerInjectable = make("drop-down-menu-container", (di) => {
  const computedInjectMaybe = di.inject(computedInjectMaybeInjectionToken);

  // Looked up by kind while the menu renders, so one kind can bring a container of its own and the
  // others share the default.
  return (kind: DropDownMenuKind<unknown>) =>
    computedInjectMaybe(dropDownMenuContainerComponentInjectionToken.for(kind)).get() ??
    DefaultDropDownMenuContainer;
});

/** The menu whose rows are rendered. */
const EnclosingMenuContext = createContext<string | undefined>(undefined);

export const DropDownMenuComponent = getInjectableComponent2({
  id: "drop-down-menu-component",
  injectionToken: DropDownMenu,
  Component: observer((props: DropDownMenuProps) => {
    const { spec, anchorPoint, takesFocus = true, onClose, onMenuHoverChange } = props;
    const menuId = useId();
    const parentMenuId = use(EnclosingMenuContext);
    const menus = useInject(menuStackInjectable);
    const getItems = useInject(dropDownMenuItemsInjectable);
    const getContainer = useInject(dropDownMenuContainerInjectable);
    // The initializer runs at mount, so contributors are asked with the kind and data the menu
    // opened with. A later spec does not ask them again.
    const [{ items, allSettled, keepContributors }] = useState(() =>
      getItems(spec.kind, spec.data),
    );
    const shownItems = items.get();
    // Tells "no rows yet" from "no rows any more". A ref will do, as setting it needs no further
    // render.
    const hasShownItems = useRef(false);
    // Lets the registered requestClose reach the newest handler. Were onClose a dependency of the
    // effect below, an inline handler would take the menu out of the stack and put it back at each
    // render.
    const latestOnClose = useRef(onClose);
    latestOnClose.current = onClose;

    useEffect(() => {
      menus.register({
        menuId,
        kind: spec.kind,
        parentMenuId,
        requestClose: () => latestOnClose.current(),
      });

      return () => {
        menus.deregister(menuId);
      };
    }, [menus, menuId, parentMenuId, spec.kind]);

    useEffect(() => {
      // Listens in the capture phase on the document, so it comes before the handlers of elements
      // in the page. One Escape closes a submenu together with its parents.
      const closeAllOnEscape = (event: KeyboardEvent) => {
        if (event.key === "Escape") {
          // It is not meant for a dialog or panel that the menu was opened in.
          event.stopPropagation();
          menus.closeAll();
        }
      };

      document.addEventListener("keydown", closeAllOnEscape, true);

      return () => document.removeEventListener("keydown", closeAllOnEscape, true);
    }, [menus]);

    // True if shown rows have all gone, or if everybody has answered without giving one. While an
    // answer is pending and no row has come yet, it is false and the menu waits unseen.
    const hasNothingToShow = shownItems.length === 0 && (hasShownItems.current || allSettled.get());

    // Runs after each render. The first one with rows fixes who contributes, and later ones leave
    // that alone. Closing is asked for here because onClose may set state elsewhere, which must
    // not happen during rendering.
    useEffect(() => {
      if (shownItems.length > 0 && !hasShownItems.current) {
        hasShownItems.current = true;
        keepContributors();
      }

      if (hasNothingToShow) {
        latestOnClose.current();
      }
    });

    // The hooks above have run by now, so a menu without rows is still registered and goes on
    // waiting.
    if (shownItems.length === 0) {
      return null;
    }

    const Container = getContainer(spec.kind);
    const focusableContext = getKeyboardNavigableFocusableContext(`drop-down-menu-${menuId}`, {
      takesFocusAsItAppears: takesFocus,
    });

    // If the mouse leaves while a submenu is open, the opener is told true and can keep this menu.
    // With B opened from a row of A, leaving A reports true, and after B has closed it reports
    // false.
    return (
      <Container
        ref={parentMenuId === undefined ? leaveTypingOut : undefined}
        items={shownItems}
        $anchoredAt={{
          position: spec.position ?? "bottom span-right",
          gap: spec.gap ?? "xxs",
          point: anchorPoint,
        }}
        onMouseEnter={() => onMenuHoverChange?.(true)}
        onMouseLeave={() => onMenuHoverChange?.(menus.hasOpenDescendant(menuId))}
      >
        <EnclosingMenuContext value={menuId}>
          <contextForClosingDropDownMenu.Provider value={onClose}>
            {shownItems.map((item) => (
              <contextForFocusableItem.Provider
                key={item.id}
                value={focusableContext.focusable(item.id, item.orderNumber)}
              >
                <Row item={item} data={spec.data} />
              </contextForFocusableItem.Provider>
            ))}
          </contextForClosingDropDownMenu.Provider>
        </EnclosingMenuContext>
      </Container>
    );
  }),
});

/**
 * Carries the props past the memoized Contribution, which takes none. New props thus reach a row
 * without a new component type, which React would remount with its state lost.
 */
const RowPropsContext = createContext<object>({});

/** A row that fails leaves out itself, and nothing else. */
const Row = ({
  item: { id, Component, componentProps },
  data,
}: {
  readonly item: DropDownMenuItem<unknown>;
  readonly data: unknown;
}) => {
  // The same one as long as the row is there: another component would be tried, and told of, again.
  const Contribution = useMemo(() => {
    const RowComponent = Component as ComponentType<object>;

    return () => <RowComponent {...use(RowPropsContext)} />;
  }, [Component]);

  // The componentProps are spread last, so a "data" among them wins over that of the menu.
  return (
    <RowPropsContext value={{ data, ...componentProps }}>
      <ContributionErrorBoundary
        surface="drop-down-menu-item"
        id={id}
        Contribution={Contribution}
      />
    </RowPropsContext>
  );
};
