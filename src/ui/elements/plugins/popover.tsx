/*
 * Gives an element a popover that a click opens and closes. Each element has a state with the open
 * flag, a reference to itself and `close`. The click flips the flag, `getChanges` passes it to the
 * wrapper, and the wrapper draws the overlay into `document.body` while it is set. Escape, a click
 * on the overlay and a call from the content all end in the same `close`, which the content gets
 * through a context.
 */
import { type IObservableValue, observable, runInAction } from "mobx";
import { createContext, type ReactNode, type RefObject, use, useEffect } from "react";
import { createPortal } from "react-dom";
import { stopPropagation } from "#core/utilities/page/stop-propagation.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { keepTabInside } from "#desktop/page/dialogs/keep-tab-inside.ts";
import { useReturnFocus } from "#ui/elements/focus/use-return-focus.ts";
import { useFloating } from "../floating.ts";
import { getPlugin, getWrapper, type WrapperProps } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";
import { StyledDiv } from "../styled-div.ts";
import type { ClickHandler } from "./click.ts";

const { classes, stylesheet } = getPluginStyles("popover", {
  "&__overlay": "inset: 0; background: transparent; z-index: 999",
  "&__content": "z-index: 1000",
});

const PopoverIsOpenContext = createContext(false);

/** Whether the popover of the element around is open. */
export const usePopoverIsOpen = (): boolean => use(PopoverIsOpenContext);

/**
 * Empty outside of a popover, which is how `useClosePopover` notices that it is used in the wrong
 * place.
 */
export const contextForClosingPopover = createContext<(() => void) | undefined>(undefined);

/** The function by which the content of a popover closes it. */
export const useClosePopover = (): (() => void) =>
  expectDefined(
    use(contextForClosingPopover),
    "Tried to use close popover while content is not shown inside the popover content.",
  );

type PopoverProps = {
  readonly getContent: () => ReactNode;
  readonly reference: RefObject<HTMLElement | null>;
  readonly close: () => void;
};

/**
 * Mounted only while the popover is open, so the key listener lives exactly as long.
 */
const PopoverOverlayContent = ({ getContent, reference, close }: PopoverProps) => {
  // The element is mounted before a click can open anything, so its reference is filled by now.
  const { refs, floatingStyles } = useFloating("bottom", reference.current);
  useReturnFocus();

  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      if (event.key === "Escape") {
        // Caught at the window, the key gets no farther down the page: a dialog around the
        // popover, listening there, does not close along with it.
        event.stopPropagation();
        close();
      }

      if (event.key === "Tab" && refs.floating.current) {
        keepTabInside(refs.floating.current, event);
      }
    };

    // Before anything in the popover hears of the key, which may have uses of its own for it.
    window.addEventListener("keydown", press, { capture: true });

    return () => window.removeEventListener("keydown", press, { capture: true });
  }, [close, refs]);

  return (
    <StyledDiv
      $absolute
      className={classes["&__overlay"]}
      onClick={(event) => {
        // React events bubble through a portal to the component that drew it. Without this,
        // closing would also count as a click on what surrounds the popover.
        event.stopPropagation();
        close();
      }}
    >
      <StyledDiv
        ref={refs.setFloating}
        className={classes["&__content"]}
        style={floatingStyles}
        onClick={stopPropagation}
      >
        <contextForClosingPopover.Provider value={close}>
          {getContent()}
        </contextForClosingPopover.Provider>
      </StyledDiv>
    </StyledDiv>
  );
};

/**
 * The element itself stays mounted in both states; only the overlay comes and goes beside it.
 */
const PopoverWrapperComponent = ({
  isOpen,
  children,
  ...props
}: WrapperProps & PopoverProps & { readonly isOpen: boolean }) => (
  <PopoverIsOpenContext value={isOpen}>
    {children}
    {isOpen && createPortal(<PopoverOverlayContent {...props} />, document.body)}
  </PopoverIsOpenContext>
);

type PopoverState = {
  readonly isOpen: IObservableValue<boolean>;
  readonly reference: RefObject<HTMLElement | null>;
  readonly close: () => void;
};

const createPopoverState = (): PopoverState => {
  const isOpen = observable.box(false);

  return {
    isOpen,
    reference: { current: null },
    // Made once with the state, so its identity is stable and the overlay does not have to attach
    // its key listener anew in each render.
    close: () => runInAction(() => isOpen.set(false)),
  };
};

export const popoverPlugin = getPlugin({
  props: ["$popover"],
  stylesheet,
  createState: createPopoverState,
  getChanges: (
    {
      $popover,
      $onClick,
    }: { readonly $popover: () => ReactNode; readonly $onClick?: ClickHandler },
    { isOpen, reference, close }: PopoverState,
  ) => ({
    ref: reference,
    props: {
      $onClick: (details: Parameters<ClickHandler>[0]) => {
        // Flips before the handler of the caller runs, which therefore finds the new state already
        // set.
        runInAction(() => isOpen.set(!isOpen.get()));

        return $onClick?.(details);
      },
      onClick: stopPropagation,
    },
    wrapper: getWrapper(PopoverWrapperComponent, {
      getContent: $popover,
      isOpen: isOpen.get(),
      reference,
      close,
    }),
  }),
});
