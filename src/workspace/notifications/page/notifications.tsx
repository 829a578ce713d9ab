/*
 * Renders the notifications of a window as one stack for each status. The stacks hold the state
 * and decide which cards are hidden, collapsed or leaving, while the components draw that and
 * report pointer, focus and clicks back. A dismissed card first stays rendered as leaving, and
 * once its transition is over, the card reports that it is gone.
 */
import { observer } from "mobx-react";
import { useEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { clusterOfNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { CloseIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { notificationStacksInjectable, shownOrderInjectable } from "./operations.ts";
import type { NotificationStack } from "./stack.ts";

/**
 * In milliseconds, used both by the timer that ends a card and by the transition in the
 * stylesheet, so that a card isn't taken away halfway through fading.
 */
const leavingTime = 150;

const icons = { error: "error_outline", info: "info_outline", ok: "check_circle_outline" } as const;

/** Clusters may come later than notifications. */
export const describeClusterInjectable = make(
  "describe-cluster-of-notification",
  (di) => (clusterId: string | undefined) =>
    clusterId === undefined
      ? undefined
      : di.injectMany(clusterOfNotificationInjectionToken)[0]?.(clusterId),
);

/**
 * Derived from the stack, so the type follows when the stack changes its entries.
 */
type CardEntry = ReturnType<NotificationStack["cards"]["get"]>[number];

const Card = observer(
  ({ card, stack }: { readonly card: CardEntry; readonly stack: NotificationStack }) => {
    const { notification, isHidden, isLeaving } = card;
    const { id, message, status, clusterId } = notification;
    // Undefined if the notification has no cluster or nothing describes clusters yet. The card
    // then shows neither a name nor the short form.
    const cluster = useInject(describeClusterInjectable)(clusterId);
    const shownOrder = useInject(shownOrderInjectable);

    // Starts when the card turns to leaving, and tells the shown order after 150 milliseconds that
    // it is gone. The cleanup cancels the timer if the card unmounts or changes first, and
    // clearing an undefined timer does nothing.
    useEffect(() => {
      const timer = isLeaving
        ? setTimeout(() => shownOrder.gone(notification), leavingTime)
        : undefined;

      return () => clearTimeout(timer);
    }, [isLeaving, notification, shownOrder]);

    // A hidden card stays mounted, and a leaving one is inert, so it can't be pressed or focused
    // while it fades. Errors have the role that screen readers announce at once.
    return (
      <div
        className={`card ${status} ${isLeaving ? "leaving" : ""} ${cluster?.isElsewhere ? "elsewhere" : ""}`}
        role={status === "error" ? "alert" : "status"}
        hidden={isHidden}
        inert={isLeaving}
        data-notification-test={id}
      >
        <Icon material={icons[status]} small />
        <div className="message">
          {cluster?.name && (
            <p className="cluster">
              Cluster <b>{cluster.name}</b>
            </p>
          )}
          <div>{message}</div>
        </div>
        <Button $size="l" $interactive aria-label="Dismiss" $onClick={() => stack.dismiss(id)}>
          <CloseIcon $size="m" />
        </Button>
      </div>
    );
  },
);

/**
 * Hover and focus are reported for the whole stack, so that one card under the pointer holds the
 * others as well.
 */
const Stack = observer(({ stack }: { readonly stack: NotificationStack }) => {
  const { status, isExpanded, isCollapsed, cards, count, peekCount } = stack;
  const element = useRef<HTMLDivElement>(null);

  // A card that had the focus may have gone.
  useEffect(() => {
    // Runs after each render, as it has no dependencies. A removed element may not report its
    // blur, and the stack would then hold its cards for good. With nothing rendered the ref is
    // null, which counts as blurred too.
    if (!element.current?.contains(document.activeElement)) {
      stack.blur();
    }
  });

  // Focus that moves between buttons of the same stack isn't a blur, but a missing related target
  // is. Clicks on links and buttons don't expand the stack, so dismissing a card leaves it
  // collapsed. Cards are keyed by sequence, not by the notification's id. The peeks are empty
  // strips for the eye, hidden from screen readers.
  return (
    cards.get().length > 0 && (
      // biome-ignore lint/a11y/noStaticElementInteractions: the pointer only holds what is shown
      <div
        ref={element}
        className="notification-stack"
        onMouseEnter={stack.hover}
        onMouseLeave={stack.unhover}
        onFocus={stack.focus}
        onBlur={({ currentTarget, relatedTarget }) =>
          currentTarget.contains(relatedTarget) || stack.blur()
        }
      >
        {(isExpanded.get() || isCollapsed.get()) && (
          <header>
            <span>{count.get()} notifications</span>
            <Button $onClick={stack.toggleExpanded}>
              {isExpanded.get() ? "Show less" : "Show all"}
            </Button>
            <Button $onClick={stack.clearAll}>Clear all</Button>
          </header>
        )}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: "Show all" does the same */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: "Show all" does the same */}
        <div
          className="notification-stack-cards"
          onClick={({ target }) =>
            (target as Element).closest("a, button") || stack.expandIfCollapsed()
          }
        >
          {cards.get().map((card) => (
            <Card key={card.sequence} card={card} stack={stack} />
          ))}
        </div>
        {Array.from({ length: peekCount.get() }, (_, index) => (
          <div key={index} className={`notification-peek ${status}`} aria-hidden />
        ))}
      </div>
    )
  );
});

/**
 * The aside is rendered even without notifications, while an empty stack renders nothing inside
 * it.
 */
const Notifications = () => (
  <aside className="Notifications" aria-label="Notifications">
    {useInject(notificationStacksInjectable).map((stack) => (
      <Stack key={stack.status} stack={stack} />
    ))}
  </aside>
);

export const notificationsInWindowInjectable = getInjectable({
  id: "notifications",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => Notifications,
});

/**
 * The column lets the pointer through and only the stacks take it, so the view beneath stays
 * usable. Its right offset is capped to keep it on screen: in a window of 1000px, a drawer that
 * begins 700px from the right edge gives min(700, 1000 - 392) = 608px, and the column ends flush
 * with the left edge. Hidden cards need their own rule, because the flex display of a card would
 * override the attribute. Cards enter from the same offset to which they leave.
 */
export const notificationsStylesheet = asStylesheet({
  id: "workspace/notifications",
  css: `
.Notifications {
  display: flex;
  flex-direction: column;
  gap: 12px;
  position: fixed;
  z-index: 1000;
  /* Below the tools of views, and far from what users press at the end of a list. */
  top: max(104px, anchor(--view-tools bottom, 0px));
  /* Beside open details, where the user is about to press something. */
  right: min(anchor(--right-drawer left, 0px), 100vw - 392px);
  bottom: 0;
  width: 392px;
  max-width: 100vw;
  padding: 8px 16px 38px;
  pointer-events: none;
}

/* In the corner, where dialogs have no text. */
:root:has(.FullScreenModal) .Notifications { top: 0; right: 0; }

.notification-stack {
  display: flex;
  flex: 0 1 auto;
  flex-direction: column;
  min-height: 0;
  pointer-events: auto;

  > header {
    display: flex;
    flex: none;
    gap: 12px;
    margin-bottom: 4px;
    padding: 4px 12px;
    border-radius: 4px;
    background: var(--backgroundPrimary);
    box-shadow: 0 2px 8px var(--boxShadow);
    font-size: var(--font-size-small);

    > span { flex: 1; }
    > button { color: var(--linkColor); }
    > button:hover { color: var(--linkHoverColor); }
  }

  .notification-stack-cards {
    display: flex;
    flex-direction: column;
    gap: 8px;
    min-height: 0;
    overflow: hidden auto;
    scrollbar-width: none;
  }

  .card {
    display: flex;
    flex: none;
    align-items: flex-start;
    gap: 8px;
    padding: 10px 8px 10px 12px;
    border: 1px solid var(--borderColor);
    border-left: 3px solid var(--status-color);
    border-radius: 4px;
    background: var(--backgroundPrimary);
    box-shadow: 0 2px 8px var(--boxShadow);
    color: var(--textColorAccent);
    line-height: 20px;
    transition: opacity ${leavingTime}ms, translate ${leavingTime}ms;

    @starting-style { opacity: 0; translate: 24px 0; }

    &[hidden] { display: none; }
    &.leaving { opacity: 0; translate: 24px 0; }

    > .Icon { margin-top: 1px; color: var(--status-color); }

    > .message {
      flex: 1;
      min-width: 0;
      max-height: 240px;
      overflow: auto;
      overflow-wrap: anywhere;
      white-space: pre-line;
      user-select: text;
    }

    .cluster { color: var(--textColorSecondary); font-size: var(--font-size-small); }

    /* One line, until the user turns to it: what lies below belongs to another cluster. */
    &.elsewhere:not(:hover, :focus-within) > .message {
      display: flex;
      gap: 8px;
      height: 20px;
      overflow: hidden;
      white-space: nowrap;

      > .cluster { flex: none; max-width: 50%; overflow: hidden; text-overflow: ellipsis; }
      > div, > div > * { min-width: 0; overflow: hidden; text-overflow: ellipsis; }
    }
  }

  .notification-peek {
    flex: none;
    height: 6px;
    margin: 0 6px;
    border: 1px solid var(--borderColor);
    border-top: 0;
    border-radius: 0 0 4px 4px;
    background: var(--backgroundPrimary);

    & + & { margin: 0 12px; }
  }

  .error { --status-color: var(--colorError); }
  .info { --status-color: var(--colorInfo); }
  .ok { --status-color: var(--colorSuccess); }
}
`,
});
