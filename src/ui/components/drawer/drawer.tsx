import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import {
  type ComponentProps,
  type ComponentType,
  type CSSProperties,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from "react";
import { createPortal } from "react-dom";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { addWindowEventListener } from "#core/utilities/page/event-listeners.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { Animate, type AnimateProps } from "#ui/components/animate/animate.tsx";
import { Icon } from "#ui/components/icons/icon.tsx";
import { isFocusInModal, isModalShown } from "#ui/components/modals/modal.tsx";
import {
  ResizeDirection,
  ResizeGrowthDirection,
  ResizeSide,
  ResizingAnchor,
} from "#ui/components/resizing-anchor/resizing-anchor.tsx";

const defaultSize = 725;
const leastSize = 300;
const copiedDuration = 3000;

/** How wide drawers are, in pixels. All have the same size, also after a restart. */
export const drawerSizeInjectable = make("drawer-size", (di) =>
  di.inject(getPersistedInjectionToken)(
    "drawer-size",
    observable.box(defaultSize, { deep: false }),
  ),
);

type Position = "left" | "right" | "top" | "bottom";

/** The inner edge, which the user drags away from the edge of the view. */
const anchors = {
  right: {
    direction: ResizeDirection.HORIZONTAL,
    placement: ResizeSide.LEADING,
    growthDirection: ResizeGrowthDirection.RIGHT_TO_LEFT,
  },
  left: {
    direction: ResizeDirection.HORIZONTAL,
    placement: ResizeSide.TRAILING,
    growthDirection: ResizeGrowthDirection.LEFT_TO_RIGHT,
  },
  bottom: {
    direction: ResizeDirection.VERTICAL,
    placement: ResizeSide.LEADING,
    growthDirection: ResizeGrowthDirection.BOTTOM_TO_TOP,
  },
  top: {
    direction: ResizeDirection.VERTICAL,
    placement: ResizeSide.TRAILING,
    growthDirection: ResizeGrowthDirection.TOP_TO_BOTTOM,
  },
} as const;

export type DrawerProps = Omit<ComponentProps<"div">, "title"> & {
  readonly open: boolean;
  readonly onClose?: (() => void) | undefined;
  /** The edge of the view that it stands at. */
  readonly position?: Position | undefined;
  /** A text can be copied. */
  readonly title?: ReactNode;
  readonly toolbar?: ReactNode;
  /** Without it, the user can resize the drawer. */
  readonly size?: string | undefined;
  readonly animation?: AnimateProps["name"];
  readonly animate?: boolean | undefined;
  /** Shows it above all views, not only in its own. */
  readonly usePortal?: boolean | undefined;
  /** What the drawer shows. With another, it begins at the top again. */
  readonly contentId?: unknown;
  readonly contentClass?: string | undefined;
  readonly CloseButton?: ComponentType<{ readonly onClick: () => void }> | undefined;
};

/** Slides in at an edge of a view, with more about what is selected there. */
export const Drawer = observer(
  ({
    open,
    onClose,
    position = "right",
    title,
    toolbar,
    size,
    animation = "slide-right",
    animate = true,
    usePortal = false,
    contentId,
    className,
    contentClass,
    CloseButton = DefaultCloseButton,
    style,
    children,
    ...props
  }: DrawerProps) => {
    const drawerSize = useInject(drawerSizeInjectable).reactive.current();
    const pixels = drawerSize?.get() ?? defaultSize;
    const drawer = useRef<HTMLDivElement>(null);
    const content = useRef<HTMLDivElement>(null);
    const isHorizontal = position === "left" || position === "right";

    const close = () => {
      if (open) {
        onClose?.();
      }
    };

    const latestClose = useRef(close);
    latestClose.current = close;

    useEffect(() => {
      const stopClosing = addWindowEventListener("keydown", ({ code, target }) => {
        if (code === "Escape" && isMeantFor(drawer.current, target)) {
          latestClose.current();
        }
      });
      const stopSelecting = addWindowEventListener("click", selectWholeValue);

      return () => {
        stopClosing();
        stopSelecting();
      };
    }, []);

    const focusedBefore = useRef<Element>(null);

    const focusContent = () => {
      content.current?.scrollTo(0, 0);

      // The user may have opened a dialog while the drawer was still on its way.
      if (!isFocusInModal()) {
        const { activeElement } = document;

        if (!drawer.current?.contains(activeElement)) {
          focusedBefore.current = activeElement;
        }

        content.current?.focus({ preventScroll: true });
      }
    };

    useEffect(() => {
      if (!open) {
        if (drawer.current?.contains(document.activeElement)) {
          (focusedBefore.current as HTMLElement | null)?.focus({ preventScroll: true });
        }

        focusedBefore.current = null;
      }
    }, [open]);

    const lastContentId = useRef(contentId);

    useEffect(() => {
      if (contentId !== lastContentId.current && lastContentId.current !== undefined) {
        focusContent();
      }

      lastContentId.current = contentId;
    }, [contentId]);

    const setSize = (next: number) => runInAction(() => drawerSize?.set(Math.max(next, leastSize)));
    const getRoom = () => {
      const view = drawer.current?.offsetParent;
      const room = isHorizontal
        ? [window.innerWidth, view?.clientWidth]
        : [window.innerHeight, view?.clientHeight];

      return Math.min(...room.map((extent) => (extent || Number.POSITIVE_INFINITY) * largestShare));
    };

    const panel = (
      // biome-ignore lint/a11y/noStaticElementInteractions: what lies below is not clicked
      // biome-ignore lint/a11y/useKeyWithClickEvents: what lies below is not clicked
      <div
        {...props}
        ref={drawer}
        className={cssNames("Drawer", className, position)}
        style={{ ...style, "--size": size ?? getSize(pixels) } as CSSProperties}
        onClick={(event) => event.stopPropagation()}
      >
        <div className="drawer-wrapper flex column">
          <div className="drawer-title flex align-center">
            <div className="drawer-title-text-container flex gaps align-center">
              <div
                className="drawer-title-text"
                title={typeof title === "string" ? title : undefined}
              >
                {title}
              </div>
              {typeof title === "string" && title !== "" && <CopyTitle title={title} />}
            </div>
            {toolbar}
            <CloseButton onClick={close} />
          </div>
          <div
            ref={content}
            // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
            tabIndex={0}
            className={cssNames("drawer-content flex column box grow", contentClass)}
          >
            {children}
          </div>
        </div>
        {size === undefined && (
          <ResizingAnchor
            {...anchors[position]}
            maxExtent={getRoom()}
            getCurrentExtent={() => {
              const { offsetWidth = 0, offsetHeight = 0 } = drawer.current ?? {};

              return Math.min((isHorizontal ? offsetWidth : offsetHeight) || pixels, pixels);
            }}
            onDrag={setSize}
            onDoubleClick={() => setSize(defaultSize)}
          />
        )}
      </div>
    );

    const shown = animate ? (
      <Animate name={animation} enter={open} onAfterEnter={focusContent}>
        {panel}
      </Animate>
    ) : (
      open && panel
    );

    return usePortal ? createPortal(shown, document.body) : shown;
  },
);

const largestShare = 0.9;

/** Until the user says otherwise, there is something to be seen beside it also in a small window. */
const getSize = (pixels: number) =>
  pixels === defaultSize ? `min(${pixels}px, 65%)` : `${pixels}px`;

const texts =
  'input:not([type="checkbox"], [type="radio"]), textarea, [contenteditable], .monaco-editor';

/** Escape has a meaning of its own in texts, dialogs and menus, and elsewhere it is for the tab or dock around. */
const isMeantFor = (drawer: Element | null, target: EventTarget | null) => {
  const element = target instanceof Element ? target : document.body;
  const view = element.closest('[role="tabpanel"]');

  return (
    !isModalShown() &&
    !element.closest(`${texts}, [popover]`) &&
    (!view || !drawer?.closest('[role="tabpanel"]') || view.contains(drawer))
  );
};

const DefaultCloseButton = ({ onClick }: { readonly onClick: () => void }) => (
  <Icon
    smallest
    material="close"
    $tooltip="Close"
    className="drawer-close-button"
    onClick={onClick}
  />
);

/** Copies what stands after the colon of a title. */
export const CopyTitle = ({ title }: { readonly title: string }) => {
  const copyToClipboard = useInject(copyToClipboardInjectionToken);
  const [isCopied, setIsCopied] = useState(false);

  useEffect(() => {
    const timer = isCopied ? setTimeout(() => setIsCopied(false), copiedDuration) : undefined;

    return () => clearTimeout(timer);
  }, [isCopied]);

  return (
    <Icon
      smallest
      material={isCopied ? "done" : "content_copy"}
      $tooltip={isCopied ? "Copied!" : "Copy"}
      onClick={() => {
        // Of "Pod: nginx", the name is wanted.
        copyToClipboard((title.split(":").slice(1).join(":") || title).trim());
        setIsCopied(true);
      }}
    />
  );
};

/** A third click selects by itself a whole block, of which the value may be only a part. */
const selectWholeValue = ({ detail }: MouseEvent) => {
  // To read the selection takes a layout of the whole window.
  const selection = detail === 3 ? getSelection() : undefined;
  const value = selection?.anchorNode?.parentNode;

  if (selection && value && !(value instanceof HTMLLabelElement)) {
    selection.selectAllChildren(value);
  }
};

export const drawerStylesheet = asStylesheet({
  id: "ui/components/drawer/drawer.css",
  css: `
@layer components {
  .Drawer {
    position: absolute;
    z-index: var(--z-index-drawer);
    background: var(--itemListBackground);
    box-shadow: 0 0 16px var(--boxShadow);

    &:is(.left, .right) { inset-block: 0; width: var(--size); max-width: 90%; }
    &:is(.top, .bottom) { inset-inline: 0; height: var(--size); max-height: 90%; }
    &.right { right: 0; border-left: 1px solid var(--borderColor); anchor-name: --right-drawer; }
    &.left { left: 0; border-right: 1px solid var(--borderColor); }
    &.bottom { bottom: 0; border-top: 1px solid var(--borderColor); }
    &.top { top: 0; border-bottom: 1px solid var(--borderColor); }

    .drawer-wrapper { height: 100%; }

    .drawer-title {
      flex: none;
      flex-wrap: wrap;
      justify-content: flex-end;
      gap: 4px 8px;
      min-height: 40px;
      padding: 4px 12px;
      border-bottom: 1px solid var(--borderColor);
      background: var(--backgroundPrimary);
    }

    /* In a narrow drawer, the name of the object has a line for itself. */
    .drawer-title-text-container { flex: 1 1 140px; min-width: 0; }

    .drawer-title-text {
      overflow: hidden;
      color: var(--textColorAccent);
      font-weight: 600;
      text-overflow: ellipsis;
      white-space: nowrap;
    }

    .drawer-content { min-height: 0; overflow: auto; outline: 0; }
  }
}
`,
});
