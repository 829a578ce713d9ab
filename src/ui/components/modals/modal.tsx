import {
  type ComponentProps,
  type ReactNode,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { createPortal } from "react-dom";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { keepTabInside } from "#desktop/page/dialogs/keep-tab-inside.ts";
import { guardDialog } from "#desktop/page/dialogs/leave-typing-out.ts";
import { useReturnFocus } from "#ui/elements/focus/use-return-focus.ts";

/** Shows its children at the end of the page, and so above what was shown before. */
const Portal = ({ children }: { readonly children: ReactNode }) => {
  const [wrapper, setWrapper] = useState<HTMLElement>();

  useLayoutEffect(() => {
    const element = document.createElement("div");
    element.id = "portal-wrapper";
    document.body.append(element);
    setWrapper(element);

    return () => element.remove();
  }, []);

  return wrapper && createPortal(children, wrapper);
};

/** Whether the user is in a dialog. Nothing below may take the focus then. */
export const isFocusInModal = (): boolean =>
  Boolean(document.activeElement?.closest(".FullScreenModal"));

/** The dialog above all others. */
export const getTopmostModal = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>(".FullScreenModal")].at(-1);

/** Whether there is a dialog over the window, wherever the focus is. Keys and mouse buttons are for it then. */
export const isModalShown = (): boolean => getTopmostModal() !== undefined;

type Closing = {
  readonly show?: boolean | undefined;
  /** Whether a click beside the content closes. `false` also takes the close button of a `Modal` away. */
  readonly closeable?: boolean | undefined;
  /** The caller stops passing `show`. */
  readonly onClose?: (() => void) | undefined;
};

export type FullScreenModalProps = ComponentProps<"div"> & Closing;

const Layer = ({
  closeable,
  onClose,
  ref,
  onKeyDown,
  className,
  ...props
}: Omit<FullScreenModalProps, "show">) => {
  const layer = useRef<HTMLDivElement>(null);
  // Text that is selected up to the edge, and beyond, is no click beside the content.
  const isPressedInside = useRef(false);
  useImperativeHandle(ref, () => layer.current as HTMLDivElement);
  useReturnFocus();

  useLayoutEffect(() => {
    const element = layer.current;

    if (!element?.contains(document.activeElement)) {
      element?.focus();
    }

    return element ? guardDialog(element) : undefined;
  }, []);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: clicking beside a dialog is only a shortcut
    <div
      ref={layer}
      tabIndex={-1}
      className={cssNames("FullScreenModal", className)}
      onPointerDown={({ target, currentTarget }) => {
        isPressedInside.current = target !== currentTarget;
      }}
      onClick={({ target, currentTarget }) => {
        if (target === currentTarget && !isPressedInside.current && closeable) {
          onClose?.();
        }
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event);

        if (event.key === "Tab") {
          keepTabInside(event.currentTarget, event.nativeEvent);
        }
      }}
      {...props}
    />
  );
};

/**
 * A layer over the whole window, with its content in the middle. It has the keyboard for itself as long as it
 * is there.
 */
export const FullScreenModal = ({ show, ...props }: FullScreenModalProps) =>
  show ? (
    <Portal>
      <Layer {...props} />
    </Portal>
  ) : null;

export type ModalProps = Omit<FullScreenModalProps, "content"> & {
  readonly header?: ReactNode;
  readonly content?: ReactNode;
  readonly footer?: ReactNode;
};

/** A box with a title over the whole window. */
export const Modal = ({ header, content, footer, className, ...props }: ModalProps) => {
  const { closeable, onClose } = props;
  const titleId = useId();

  return (
    <FullScreenModal {...props}>
      <div
        className={cssNames("Modal", className)}
        role="dialog"
        aria-modal
        aria-labelledby={titleId}
      >
        <header>
          <div id={titleId}>{header}</div>
          {closeable !== false && onClose && (
            <button type="button" aria-label="Close" onClick={() => onClose()}>
              ×
            </button>
          )}
        </header>
        <main>{content}</main>
        {footer && <footer>{footer}</footer>}
      </div>
    </FullScreenModal>
  );
};

export const ButtonFooter = ({ children }: { readonly children?: ReactNode }) => (
  <div className="flex grow align-center justify-space-between">{children}</div>
);

export const fullScreenModalStylesheet = asStylesheet({
  id: "ui/components/modals/full-screen-modal.css",
  css: `
.FullScreenModal {
  position: fixed;
  inset: 0;
  z-index: 101;
  display: grid;
  place-items: center;
  width: 100vw;
  height: 100vh;
  overflow: auto;
  background: var(--modalOverlay);
  color: var(--settingsColor);
  outline: 0;
}

/* What is below is dark already, and still to be seen. */
[id="portal-wrapper"] ~ [id="portal-wrapper"] > .FullScreenModal {
  background: color-mix(in srgb, var(--modalOverlay) 50%, transparent);
}
`,
});

export const modalStylesheet = asStylesheet({
  id: "ui/components/modals/modal.css",
  css: `
.Modal {
  display: flex;
  flex-direction: column;
  justify-content: center;
  width: 90%;
  min-width: 400px;
  max-width: 460px;
  overflow: hidden;
  border: 1px solid var(--modalDividerColor);
  border-radius: 8px;
  color: var(--modalTextColor);
  font-size: 0.875rem;
  line-height: 1.25rem;

  h1 { margin-bottom: 1.25rem; color: var(--modalHeaderTextColor); font-size: 1.25rem; line-height: 1.75rem; }
  h2 { color: var(--textColorAccent); }
  h3 { width: 100%; color: var(--modalSubtleHeaderColor); font-size: 0.83rem; font-weight: 700; }

  > header {
    display: flex;
    align-items: center;
    padding: 0.75rem;
    border-bottom: 1px solid var(--modalDividerColor);
    background: var(--modalHeaderBg);
    color: var(--grey10);

    p { color: var(--textColorTertiary); }
    > div { flex: 1; color: var(--grey10); font-weight: 600; text-align: center; }

    > button {
      flex: none;
      color: var(--grey20);
      font-size: 22px;
      line-height: 1;
      cursor: pointer;
      transition: color 0.15s;

      &:hover { color: var(--grey10); }
    }
  }

  > main { padding: 1.5rem; background: var(--modalContentBg); color: var(--textColorTertiary); }

  > footer {
    display: flex;
    justify-content: center;
    padding: 0.75rem;
    border-top: 1px solid var(--modalDividerColor);
    background: var(--modalFooterBg);
  }
}
`,
});
