/*
 * Draws the back and forward buttons of a window's history and offers them in two places. Both
 * buttons are the same observer component, fed with a label, an observable that says whether going
 * is possible, and the function that goes. The top bar gets each button as an item of its own,
 * while the header bar of a sub-window gets the pair as one item, which shows itself just for the
 * kinds of sub-windows that have asked for it.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import {
  subWindowHeaderBarItemInjectionToken,
  subWindowHistoryNavigationInjectionToken,
} from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import {
  ArrowBackIcon,
  ArrowForwardIcon,
  type NamedIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Div } from "#ui/elements/elements.ts";
import { leftItemInjectionToken } from "#workspace/top-bar/contracts.ts";
import {
  canGoBackInjectionToken,
  canGoForwardInjectionToken,
  type GoInHistory,
  goBackInjectionToken,
  goForwardInjectionToken,
} from "../contracts.ts";

const Arrow = observer(
  ({
    Icon,
    label,
    canGo,
    go,
  }: {
    readonly Icon: NamedIcon;
    readonly label: string;
    /**
     * Handed over unread, because BackArrow and ForwardArrow are not observers. Reading it here,
     * inside an observer, is what makes the button turn on or off when the history changes.
     */
    readonly canGo: Reactive<boolean>;
    readonly go: GoInHistory;
  }) => (
    <IconButton
      Icon={Icon}
      label={label}
      $enabled={canGo.get()}
      $ignoredByOutsideClicks
      $onClick={() => go("click")}
    />
  ),
);

/**
 * The key combination is only text within the label. Changing it here binds no key.
 */
export const backArrowLabelInjectable = make("back-arrow-label", (di) =>
  di.inject(isMacInjectable) ? "Back (Ctrl -)" : "Back (Alt Left)",
);

export const forwardArrowLabelInjectable = make("forward-arrow-label", (di) =>
  di.inject(isMacInjectable) ? "Forward (Ctrl Shift -)" : "Forward (Alt Right)",
);

export const BackArrow = () => (
  <Arrow
    Icon={ArrowBackIcon}
    label={useInject(backArrowLabelInjectable)}
    canGo={useInject(canGoBackInjectionToken)}
    go={useInject(goBackInjectionToken)}
  />
);

export const ForwardArrow = () => (
  <Arrow
    Icon={ArrowForwardIcon}
    label={useInject(forwardArrowLabelInjectable)}
    canGo={useInject(canGoForwardInjectionToken)}
    go={useInject(goForwardInjectionToken)}
  />
);

/**
 * The order numbers 30 and 31 are adjacent, which keeps the two separate items next to each other.
 */
export const backArrowTopBarItemInjectable = getInjectable({
  id: "back-arrow-top-bar-item",
  injectionToken: leftItemInjectionToken,
  instantiate: () => ({ orderNumber: 30, Component: BackArrow }),
});

export const forwardArrowTopBarItemInjectable = getInjectable({
  id: "forward-arrow-top-bar-item",
  injectionToken: leftItemInjectionToken,
  instantiate: () => ({ orderNumber: 31, Component: ForwardArrow }),
});

/**
 * An observer, since the list of kinds is reactive: the arrows appear or vanish when a kind is
 * added to it or removed. For a kind that is not in the list the result is false, for which React
 * draws nothing.
 */
const SubWindowArrows = observer(() => {
  const { kindId } = useInject(subWindowRefInjectionToken);
  const kindIds = useInject(computedInjectManyInjectionToken)(
    subWindowHistoryNavigationInjectionToken,
  );

  return (
    kindIds.get().includes(kindId) && (
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <BackArrow />
        <ForwardArrow />
      </Div>
    )
  );
});

export const subWindowHeaderBarArrowsInjectable = getInjectable({
  id: "sub-window-header-bar-arrows",
  injectionToken: subWindowHeaderBarItemInjectionToken,
  instantiate: () => ({ side: "left" as const, orderNumber: 10, Component: SubWindowArrows }),
});
