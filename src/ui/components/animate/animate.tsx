/*
 * Shows and hides one child with CSS transitions, keeping it mounted until its leaving is over.
 * The `enter` property drives an effect that moves a phase from hidden over arriving and entered
 * to leaving, and back to hidden. The phase decides the class names, and the stylesheet below
 * animates between them. Frames and timeouts come from the container, and each change of direction
 * cancels what the previous one had scheduled.
 */
import {
  Children,
  type CSSProperties,
  cloneElement,
  type HTMLAttributes,
  type ReactElement,
  useEffect,
  useRef,
  useState,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";

export const requestAnimationFrameInjectionToken =
  getServiceInjectionToken<(callback: () => void) => void>("request-animation-frame");

/**
 * The frame's handle is dropped, so a request can't be cancelled. `Animate` ignores outdated
 * frames with a flag instead.
 */
export const requestAnimationFrameInjectable = provide(
  requestAnimationFrameInjectionToken,
  () => (callback) => {
    requestAnimationFrame(callback);
  },
);

export const defaultEnterDurationForAnimatedInjectable = make(
  "default-enter-duration-for-animated",
  () => 100,
);

export const defaultLeaveDurationForAnimatedInjectable = make(
  "default-leave-duration-for-animated",
  () => 100,
);

export type AnimateProps = {
  /** One element, which takes a class name and a style. */
  readonly children: ReactElement<HTMLAttributes<HTMLElement>>;
  /** Whether the element is to be there. It comes and goes animated. */
  readonly enter?: boolean | undefined;
  /**
   * In milliseconds, as is `leaveDuration`. If undefined, the injected default of 100 applies.
   */
  readonly enterDuration?: number | undefined;
  readonly leaveDuration?: number | undefined;
  readonly name?: "opacity" | "opacity-scale" | "slide-right" | undefined;
  readonly onEnter?: (() => void) | undefined;
  readonly onLeave?: (() => void) | undefined;
  readonly onAfterEnter?: (() => void) | undefined;
};

/**
 * In "arriving" the child is mounted without the `enter` class for a frame, which gives the
 * transition a state to start from.
 */
type Phase = "hidden" | "arriving" | "entered" | "leaving";

/** `<Animate enter={isOpen} name="slide-right"><aside>…</aside></Animate>` */
export const Animate = ({
  children,
  enter = true,
  name = "opacity",
  onEnter = noop,
  onLeave = noop,
  onAfterEnter = noop,
  ...durations
}: AnimateProps) => {
  const defaultEnterDuration = useInject(defaultEnterDurationForAnimatedInjectable);
  const defaultLeaveDuration = useInject(defaultLeaveDurationForAnimatedInjectable);
  const { enterDuration = defaultEnterDuration, leaveDuration = defaultLeaveDuration } = durations;
  const onNextFrame = useInject(requestAnimationFrameInjectionToken);
  const setControlledTimeout = useInject(setControlledTimeoutInjectionToken);
  const [phase, setPhase] = useState<Phase>("hidden");
  const latest = useRef({ onEnter, onLeave, onAfterEnter, phase });
  // Renewed at each render, so the effect and its timers call the newest callbacks. As
  // dependencies of the effect, callbacks written inline would restart it with every render of the
  // parent.
  latest.current = { onEnter, onLeave, onAfterEnter, phase };

  useEffect(() => {
    // A tab that is shown again has its elements as they were.
    if (enter && latest.current.phase === "entered") {
      return;
    }

    if (enter) {
      let isCurrent = true;
      // Who has sent it away again before it stands must not be led back to it.
      let cancelAfterEnter = noop;
      // Coming back while still leaving goes straight to "entered", so the child turns round where
      // it is instead of starting over. The cleanup of the leaving run has already cancelled its
      // removal.
      setPhase((current) => (current === "hidden" ? "arriving" : "entered"));

      onNextFrame(() => {
        if (isCurrent) {
          setPhase("entered");
          latest.current.onEnter();
          cancelAfterEnter = setControlledTimeout(
            () => latest.current.onAfterEnter(),
            enterDuration,
          );
        }
      });

      return () => {
        isCurrent = false;
        cancelAfterEnter();
      };
    }

    // What was never shown has nothing to leave, so `onLeave` isn't called when `enter` is false
    // from the start.
    if (latest.current.phase === "hidden") {
      return;
    }

    setPhase("leaving");
    latest.current.onLeave();
    // The stylesheet gets the same duration as a variable, so the child is removed as its
    // transition ends, by default after 100 ms.
    const cancel = setControlledTimeout(() => setPhase("hidden"), leaveDuration);

    return () => {
      cancel();
    };
  }, [enter, enterDuration, leaveDuration, onNextFrame, setControlledTimeout]);

  if (phase === "hidden") {
    return null;
  }

  // `Children.only` throws unless there is exactly one element.
  const { className, style } = Children.only(children).props;

  // While leaving, the child has both `enter` and `leave`. The child's own style is kept, except
  // for the two duration variables.
  return cloneElement(children, {
    className: cssNames("Animate", name, className, {
      enter: phase !== "arriving",
      leave: phase === "leaving",
    }),
    style: {
      ...style,
      "--enter-duration": `${enterDuration}ms`,
      "--leave-duration": `${leaveDuration}ms`,
    } as CSSProperties,
  });
};

/**
 * In each look the `leave` rule must stand after `enter`: both classes are set while leaving, and
 * at equal specificity the later rule wins. The separate `opacity-scale` rule names opacity again
 * because its `transition` replaces the earlier one whole.
 */
export const animateStylesheet = asStylesheet({
  id: "ui/components/animate/animate.css",
  css: `
.Animate {
  &:empty { display: none; }

  &.opacity, &.opacity-scale {
    opacity: 0;

    &.enter { opacity: 1; transition: opacity var(--enter-duration); }
    &.leave { opacity: 0; transition: opacity var(--leave-duration) ease-out; }
  }

  &.opacity-scale.leave {
    transform: scale(1.25);
    transition: transform var(--leave-duration) ease-in, opacity var(--leave-duration) ease-out;
  }

  &.slide-right {
    transform: translateX(100%);

    &.enter { transform: none; transition: transform var(--enter-duration) ease-in-out; }
    &.leave { transform: translateX(100%); transition: transform var(--leave-duration); }
  }
}
`,
});
