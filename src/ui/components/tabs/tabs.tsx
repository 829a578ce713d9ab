/*
 * Draws a strip of tabs and leaves it to the owner to hold which one is active. The strip hands
 * the active id, the change callback and the focus flag down through a context; each tab reads
 * them to style itself and to report clicks. A key that leads to another tab focuses that tab and
 * clicks it, so the keyboard takes the same path to the callback as the mouse. A tab drawn outside
 * a strip throws.
 */
import {
  type ComponentProps,
  createContext,
  type KeyboardEvent,
  use,
  useLayoutEffect,
  useMemo,
  useRef,
} from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { hasModifier } from "#core/utilities/page/triggers.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { CloseIcon } from "#ui/components/icons/named-icons.tsx";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";

type TabsState = {
  readonly autoFocus: boolean;
  readonly activeTabId: string | undefined;
  readonly onChange: (id: string) => unknown;
};

/** The arrow keys lead from tab to tab, and show what each holds. */
const moveAmongTabs = (event: KeyboardEvent<HTMLElement>) => {
  const { target, currentTarget, key } = event;
  const tabs = [
    ...currentTarget.querySelectorAll<HTMLElement>('[role="tab"]:not([aria-disabled="true"])'),
  ];
  // This is -1 when the key was pressed on something other than an enabled tab, such as an element
  // inside one. ArrowRight would then find tabs[0], so the check of the index below is what
  // prevents a jump to the first tab.
  const index = tabs.indexOf(target as HTMLElement);
  // With three tabs, ArrowLeft on the first reads tabs[-1] and ArrowRight on the last reads
  // tabs[3]. Both are undefined, so the focus stops at the ends and does not wrap around.
  const next = {
    ArrowLeft: tabs[index - 1],
    ArrowRight: tabs[index + 1],
    Home: tabs[0],
    End: tabs.at(-1),
  }[key];

  // Home on the first tab leads to itself, and must not click it again.
  if (index !== -1 && next && next !== target && !hasModifier(event)) {
    event.preventDefault();
    next.focus();
    next.click();
  }
};

const TabsContext = createContext<TabsState | undefined>(undefined);

const useTabs = () => {
  const tabs = use(TabsContext);

  if (!tabs) {
    throw new Error("Tried to use the tabs context outside of a Tabs component");
  }

  return tabs;
};

export const useIsActive = (id: string): boolean => useTabs().activeTabId === id;

export type TabsProps = Omit<ComponentProps<typeof Div>, "onChange"> & Partial<TabsState>;

/**
 * A strip of tabs. What they show is up to its owner, as is which tab is active:
 *
 *     <Tabs activeTabId={tabId} onChange={setTabId}>
 *       <Tab id="pods">Pods</Tab>
 *     </Tabs>
 */
export const Tabs = getInjectableComponent<TabsProps>({
  id: "tabs-component",
  Component: ({ activeTabId, onChange = noop, autoFocus = false, ...props }) => {
    // A new object on each render would redraw every tab that reads the context. An owner that
    // passes a new onChange each time still causes that.
    const state = useMemo(
      () => ({ activeTabId, onChange, autoFocus }),
      [activeTabId, onChange, autoFocus],
    );

    // The props come after onKeyDown, so a handler passed in replaces the arrow keys' one. The
    // role comes last and stays.
    return (
      <TabsContext value={state}>
        <Div
          $flex={{ direction: "horizontal" }}
          onKeyDown={moveAmongTabs}
          {...props}
          role="tablist"
        />
      </TabsContext>
    );
  },
});

export type TabProps = ComponentProps<typeof ClickableDiv> & { readonly id: string };

export const Tab = ({ id, $ref, $onClick, onFocus, $focusable: _, ...props }: TabProps) => {
  const { activeTabId, autoFocus, onChange } = useTabs();
  const isActive = activeTabId === id;
  const element = useRef<HTMLDivElement>(null);

  // This runs on the first render and again whenever the tab becomes active, so with autoFocus the
  // focus follows activeTabId.
  useLayoutEffect(() => {
    if (autoFocus && isActive) {
      element.current?.focus();
    }
  }, [autoFocus, isActive]);

  return (
    <ClickableDiv
      $flex={{ verticalAlign: "center", horizontalAlign: "left", gap: "xs" }}
      $relative
      $height="l"
      $padding={{ horizontal: "xs" }}
      $color={{ hover: "textHighlight", normal: isActive ? "textHighlight" : undefined }}
      $backgroundColor={
        isActive
          ? "backgroundPrimary"
          : { hover: "backgroundPrimary", normal: "backgroundSecondary" }
      }
      aria-selected={isActive}
      // The row is one stop for the Tab key. The arrow keys lead on from there.
      tabIndex={isActive || activeTabId === undefined ? 0 : -1}
      {...props}
      $ref={[element, $ref]}
      $onClick={(details) => {
        // The tab's own handler runs first, before the owner hears of the change.
        if ($onClick) {
          $onClick(details);
        }

        return onChange(id);
      }}
      onFocus={(event) => {
        onFocus?.(event);
        event.currentTarget.scrollIntoView({ block: "nearest", inline: "nearest" });
      }}
      role="tab"
    />
  );
};

/** For the mouse alone, as a tab can hold nothing else that takes the focus. */
export const TabClose = ({ $size = "m", ...props }: ComponentProps<typeof Div>) => (
  <Div
    role="button"
    $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
    $flexChild="fixed"
    $size={$size}
    $interactive
    {...props}
  >
    <CloseIcon $size={$size} />
  </Div>
);
