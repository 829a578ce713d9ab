import { type ReactNode, useEffect, useId, useRef } from "react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { addElementEventListener } from "#core/utilities/page/event-listeners.ts";
import { DialogTitleContext } from "./dialog-title.ts";
import { DialogClosingContext } from "./dialogs-of-clusters.ts";
import { FullScreenModal } from "./modal.tsx";

/** Puts a dialog into the middle of the window, where Escape closes it, and a click beside it unless told. */
export const WindowDialog = ({
  close,
  closesByClickBeside = true,
  isForUserAlone = false,
  children,
}: {
  readonly close: () => void;
  readonly closesByClickBeside?: boolean | undefined;
  /** Whether AI tools that drive the window have to leave it to the user. */
  readonly isForUserAlone?: boolean | undefined;
  readonly children: ReactNode;
}) => {
  const layer = useRef<HTMLDivElement>(null);
  const titleId = useId();
  const latestClose = useRef(close);
  latestClose.current = close;

  useEffect(() => {
    // The focus may be on nothing, so that no element inside hears the key.
    const stop = addElementEventListener(document.body, "keydown", (event) => {
      const { key, repeat, isComposing } = event;

      if (key === "Escape" && !isComposing && isOnTop(layer.current)) {
        // It is not meant for what lies below.
        event.stopPropagation();

        if (!repeat) {
          latestClose.current();
        }
      }
    });

    return () => {
      stop();
    };
  }, []);

  return (
    <FullScreenModal
      show
      ref={layer}
      role="dialog"
      aria-modal
      aria-labelledby={titleId}
      closeable={closesByClickBeside}
      onClose={close}
      {...(isForUserAlone && forUserAlone)}
    >
      <DialogTitleContext value={titleId}>
        <DialogClosingContext value={close}>{children}</DialogClosingContext>
      </DialogTitleContext>
    </FullScreenModal>
  );
};

/** Dialogs of other kinds are layers, too. */
const isOnTop = (layer: Element | null) =>
  layer === [...document.querySelectorAll(".FullScreenModal")].at(-1);
