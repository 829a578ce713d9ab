/*
 * Draws a dialog in the middle of the window, with a header, content and footer to put into it.
 * The parent says through `isOpen` whether it is open, but the dialog also keeps a state of its
 * own, so that it can hide at once and then tell the parent. Two contexts reach its children: the
 * id that a header gives to its title, and the function that closes the dialog.
 */
import {
  type ComponentProps,
  type MouseEvent,
  type ReactNode,
  use,
  useEffect,
  useId,
  useRef,
  useState,
} from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { Div } from "#ui/elements/elements.ts";
import { DialogTitleContext } from "./dialog-title.ts";
import { DialogClosingContext } from "./dialogs-of-clusters.ts";
import { FullScreenModal } from "./modal.tsx";

export type DialogProps = {
  readonly isOpen?: boolean | undefined;
  /** Called when the dialog closes itself. */
  readonly close?: (() => void) | undefined;
  /** Called after `close`. */
  readonly onClose?: (() => void) | undefined;
  /**
   * Called after the render that shows the dialog, and again when it is reopened.
   */
  readonly onOpen?: (() => void) | undefined;
  /** A click beside it does not close it. */
  readonly pinned?: boolean | undefined;
  readonly wide?: boolean | undefined;
  readonly className?: string | undefined;
  readonly children?: ReactNode;
};

/**
 * Asks the user something in the middle of the window:
 *
 *     <Dialog isOpen={Boolean(pod)} close={close}>
 *       <DialogHeader onClose={close}>Rename</DialogHeader>
 *       <DialogContent>…</DialogContent>
 *       <DialogFooter>…</DialogFooter>
 *     </Dialog>
 */
export const Dialog = ({
  isOpen = false,
  close,
  onClose,
  onOpen,
  pinned = false,
  wide = false,
  className,
  children,
}: DialogProps) => {
  const [isShown, setIsShown] = useState(isOpen);
  const [wasOpen, setWasOpen] = useState(isOpen);
  const wasShown = useRef(false);
  const titleId = useId();

  // Follows the parent only when `isOpen` changes. If the dialog has closed itself and `isOpen` is
  // left at true, it stays hidden until `isOpen` goes to false and back to true. Setting state
  // while rendering makes React render again before it goes on to the children.
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen);
    setIsShown(isOpen);
  }

  // Runs after each render and compares with the one before, so `onOpen` is called on the change
  // from hidden to shown, and not when the parent merely renders again.
  useEffect(() => {
    if (isShown && !wasShown.current) {
      onOpen?.();
    }

    wasShown.current = isShown;
  });

  // Escape, the layer around and users of the closing context all come through here. A pinned
  // dialog ignores them and waits for its parent to change `isOpen`.
  const closeItself = () => {
    if (!pinned) {
      setIsShown(false);
      close?.();
      onClose?.();
    }
  };

  return (
    <FullScreenModal
      show={isShown}
      closeable={!pinned}
      onClose={closeItself}
      onKeyDown={(event) => {
        // While an input method is composing text, Escape belongs to the composition and must not
        // close the dialog.
        if (event.key === "Escape" && !event.nativeEvent.isComposing) {
          // It is not meant for what lies below.
          event.stopPropagation();
          closeItself();
        }
      }}
    >
      <div
        className={cssNames("DialogContainer", { "DialogContainer--wide": wide }, className)}
        role="dialog"
        aria-modal
        aria-labelledby={titleId}
      >
        <DialogTitleContext value={titleId}>
          <DialogClosingContext value={closeItself}>{children}</DialogClosingContext>
        </DialogTitleContext>
      </div>
    </FullScreenModal>
  );
};

export type DialogHeaderProps = Omit<ComponentProps<typeof Div>, "title"> & {
  readonly icon?: ReactNode;
  /**
   * The × is shown only if this is given. It does not close the dialog by itself, so the caller
   * has to do that here.
   */
  readonly onClose?: ((event: MouseEvent<HTMLButtonElement>) => void) | undefined;
};

/**
 * Given props come after the defaults and can change padding and colour. In `DialogContent` the
 * fixed ones come last and win.
 */
export const DialogHeader = ({
  icon,
  onClose,
  $className,
  children,
  ...props
}: DialogHeaderProps) => (
  <Div $padding="m" $color="grey10" {...props} $className={["DialogHeader", $className]}>
    {icon && <span className="headerIcon">{icon}</span>}
    <span className="headerTitle" id={use(DialogTitleContext)}>
      {children}
    </span>
    {onClose && (
      <button type="button" className="closeButton" aria-label="Close" onClick={onClose}>
        ×
      </button>
    )}
  </Div>
);

export const DialogContent = ({ $className, ...props }: ComponentProps<typeof Div>) => (
  <Div {...props} $padding="xl" $color="grey20" $className={["DialogContent", $className]} />
);

export const DialogFooter = ({ children }: { readonly children?: ReactNode }) => (
  <Div
    $padding="m"
    $color="grey20"
    $flex={{ direction: "horizontal", horizontalAlign: "space-between" }}
    $className="DialogFooter"
  >
    {children}
  </Div>
);

/**
 * The dialog is at most 95vh high. Header and footer keep their size through `flex: none`, while
 * `min-height: 0` lets the content shrink and scroll.
 */
export const dialogStylesheet = asStylesheet({
  id: "ui/components/modals/dialog.css",
  css: `
.DialogContainer {
  display: flex;
  flex-direction: column;
  width: calc(var(--unit) * 55);
  max-width: 95vw;
  max-height: 95vh;
  overflow: hidden;
  border: 1px solid var(--modalDividerColor);
  border-radius: 8px;
}

.DialogContainer--wide { width: calc(var(--unit) * 70); }

.DialogContainer form:invalid [type="submit"] { filter: grayscale(100%); opacity: 0.5; pointer-events: none; }

.DialogHeader {
  display: flex;
  flex: none;
  align-items: center;
  border-bottom: 1px solid var(--modalDividerColor);
  background: var(--modalHeaderBg);

  > .headerIcon { margin-right: 8px; }

  > .headerTitle {
    flex: 1;
    min-width: 0;
    overflow-wrap: anywhere;
    color: var(--grey10);
    font-size: 0.875rem;
    font-weight: 600;
    text-align: center;
  }

  > .closeButton {
    flex: none;
    color: var(--grey20);
    font-size: 22px;
    line-height: 1;
    cursor: pointer;
    transition: color 0.15s;

    &:hover { color: var(--grey10); }
  }
}

.DialogContent { min-height: 0; overflow: auto; background: var(--modalContentBg); }

.DialogFooter {
  flex: none;
  border-top: 1px solid var(--modalDividerColor);
  background: var(--modalFooterBg);
}
`,
});
