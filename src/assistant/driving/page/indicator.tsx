/*
 * Renders the pill and the guides of a driving tool, and listens on the whole window to tell the
 * user's input from the tool's. What is shown comes from the observable model, and what the user
 * does goes back through `perform`. The listeners read the model anew at each event, since the
 * view they were set up under may be outdated by then. Two further effects decide when the pill
 * reacts to the mouse and when the view of the driver's terminal closes.
 */
import { observer } from "mobx-react";
import { useEffect, useRef, useState } from "react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { findTerminalSessionId, TerminalMirror } from "#terminal/general-terminals/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { ArrowBackIcon, CloseIcon, StopIcon } from "#ui/components/icons/named-icons.tsx";
import { Button, Div, Span } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { paces } from "../paces.ts";
import { DrivingCues } from "./guides.tsx";
import { createPeekController, type PeekController } from "./peek-controller.ts";
import {
  type DrivingView,
  drivingIndicatorModelInjectionToken,
  type PerformDrivingAction,
} from "./view.ts";

const uiOrigin = "driving-indicator";

/** Whether an event is where the tool's own mouse is, rather than that of the user. */
const isWhereToolIs = ({ clientX, clientY }: MouseEvent, { toolPointer }: DrivingView) =>
  toolPointer !== undefined &&
  Math.abs(clientX - toolPointer.x) <= 1 &&
  Math.abs(clientY - toolPointer.y) <= 1;

/** By themselves, these do nothing. */
const modifiers: readonly string[] = ["Alt", "AltGraph", "Control", "Meta", "Shift"];

/**
 * The label, the queue and the choice of pace, shown while a tool drives. With nobody waiting the
 * count is left out, and one waiting conversation gets a wording of its own.
 */
const Driving = ({
  driving: { toolName, overMcp, waiting, pace },
  perform,
}: {
  readonly driving: NonNullable<DrivingView["driving"]>;
  readonly perform: PerformDrivingAction;
}) => (
  <>
    <Div className="label" $tooltip="Click anywhere in Ostrel to stop">
      <i className="dot" />
      <span>{`${toolName} is driving Ostrel${overMcp ? " over MCP" : ""}`}</span>
    </Div>
    {waiting > 0 && (
      <Span
        $color="textMuted"
        $tooltip={
          waiting === 1
            ? "Another conversation waits for its turn to drive"
            : `${waiting} other conversations wait for their turn to drive`
        }
      >
        {waiting} waiting
      </Span>
    )}
    <div className="paces">
      {paces.map(({ times, label, tooltip }) => (
        <Button
          key={times}
          aria-label={`Drive at ${label} speed`}
          aria-pressed={times === pace}
          $tooltip={tooltip}
          $onClick={() => perform({ kind: "choose-pace", times })}
        >
          {label}
        </Button>
      ))}
    </div>
  </>
);

const getReturnTooltip = ({ driving, wayBack }: DrivingView) => {
  // Covers both a missing way back and one that can't be reached any more.
  if (!wayBack?.reachable) {
    return "Where you were can no longer be reached";
  }

  return driving ? "Abort and return to where driving started" : "Return to where driving started";
};

const Pill = observer(
  ({
    view,
    perform,
    peek,
  }: {
    readonly view: DrivingView;
    readonly perform: PerformDrivingAction;
    readonly peek: PeekController;
  }) => {
    const { driving, over, wayBack, peekedSession, cues, guidesShown } = view;
    // The guides already write the caption beside the pointer, so the pill repeats it only when
    // they are off or no pointer is there yet. Once driving is over, its place goes to the closing
    // message.
    const caption = driving ? !(guidesShown && cues.pointer) && cues.caption : over?.message;

    return (
      <>
        {peekedSession !== undefined && peek.open.get() && (
          <Button
            $className="peek"
            aria-label="Go to the terminal"
            title={driving ? "Stop driving and go to the terminal" : "Go to the terminal"}
            $onClick={() => {
              // It would lie over the terminal itself.
              peek.close();
              perform({ kind: "go-to-terminal", sessionId: peekedSession });
            }}
          >
            <TerminalMirror sessionId={peekedSession} />
          </Button>
        )}
        <div
          className="status"
          role="status"
          onPointerEnter={() => peek.pointAtPill(true)}
          onPointerLeave={() => peek.pointAtPill(false)}
        >
          {driving && <Driving driving={driving} perform={perform} />}
          {over && (
            <span className="label">
              {over.by === "user" ? "Driving stopped" : "Driving concluded"}
            </span>
          )}
          {driving && (
            <IconButton
              Icon={StopIcon}
              iconSize="m"
              label="Abort"
              aria-label={`Stop ${driving.toolName} driving Ostrel`}
              $onClick={() => perform({ kind: "stop", uiOrigin })}
            />
          )}
          {wayBack && (
            <IconButton
              Icon={ArrowBackIcon}
              iconSize="m"
              label={getReturnTooltip(view)}
              aria-label={
                driving ? "Abort and return to where you were" : "Return to where you were"
              }
              $disabled={!wayBack.reachable}
              $onClick={() => perform({ kind: "return", uiOrigin })}
            />
          )}
          <IconButton
            Icon={CloseIcon}
            iconSize="m"
            label="Dismiss"
            $onClick={() => perform({ kind: "dismiss" })}
          />
        </div>
        {caption && <div className="caption">{caption}</div>}
      </>
    );
  },
);

/** Says in every window that an AI tool drives, and lets the user take over by a click. */
const DrivingIndicator = observer(() => {
  const { view: model, perform } = useInject(drivingIndicatorModelInjectionToken);
  const view = model.get();
  const pill = useRef<HTMLDivElement>(null);
  // The initializer runs once, so the timer and the open state of the peek live as long as the
  // indicator.
  const [peek] = useState(createPeekController);
  // Starts as true, so the pill can be used until a tool places its mouse.
  const [isUserPointing, setIsUserPointing] = useState(true);
  const isPeeked = view?.peekedSession !== undefined;

  // Before the page does anything by them.
  useEffect(() => {
    const hear = (event: PointerEvent | KeyboardEvent) => {
      const current = model.get();
      const isKey = event instanceof KeyboardEvent;
      // While the tool presses, a key carries nothing that tells whose it is, so each one counts
      // as the tool's. A pointer is told by its place: with the tool at 200, 100, a press at 201,
      // 99 is its own, and one at 202, 100 is the user's.
      const isOfTool = current?.toolPressing && (isKey || isWhereToolIs(event, current));

      // A modifier alone is left out, as it is mostly the start of a shortcut, whose last key is
      // heard by itself.
      if (isOfTool || (isKey && modifiers.includes(event.key))) {
        return;
      }

      perform({ kind: "notice-user" });
      // Presses on the pill are for its buttons, which say themselves whether to stop, return or
      // go on.
      const isOnPill = pill.current && event.composedPath().includes(pill.current);
      const sessionId = isKey ? findTerminalSessionId(event.target) : undefined;
      // Typing into the terminal of the driving tool talks to that tool and doesn't stop it. The
      // check for undefined matters: without it, a click with no session would equal a view with
      // no peeked session, and no click would take over.
      const isForTool = sessionId !== undefined && sessionId === current?.peekedSession;

      // A click takes over from whichever window it lands in, a key only in the window that is
      // being driven, so the user can type in another one meanwhile.
      if (current?.driving && !isOnPill && !isForTool && (!isKey || current.driving.isHere)) {
        perform({ kind: "take-over" });
      }

      // Applies also when nothing drives at the moment, because the session comes from the
      // terminal that has the focus.
      if (sessionId !== undefined && isKey && event.key === "Enter") {
        perform({ kind: "let-go-on", sessionId });
      }
    };
    // A click of a tool would go to what he drags, or let it fall.
    const hearDragging = (event: MouseEvent) => {
      const current = model.get();

      // Only moves with a button held count. Without a view there is no tool mouse to compare
      // with, so any such drag is the user's.
      if (event.buttons !== 0 && !(current && isWhereToolIs(event, current))) {
        perform({ kind: "notice-user" });
      }
    };
    // Captures on the window, ahead of the handlers of the elements, which could otherwise stop
    // the event from getting here.
    addEventListener("pointerdown", hear, true);
    addEventListener("keydown", hear, true);
    addEventListener("pointermove", hearDragging, true);
    addEventListener("dragover", hearDragging, true);

    return () => {
      // The capture flag has to be the same as when adding, or the listener stays.
      removeEventListener("pointerdown", hear, true);
      removeEventListener("keydown", hear, true);
      removeEventListener("pointermove", hearDragging, true);
      removeEventListener("dragover", hearDragging, true);
    };
  }, [model, perform]);

  // Taken apart into numbers, so that the effect below runs again when the place changes and not
  // for a new object with the same place.
  const { x, y } = view?.toolPointer ?? {};

  // Where the tool has left its mouse, the pill may lie by now. It is there for that of the user.
  useEffect(() => {
    if (x === undefined || y === undefined) {
      return undefined;
    }

    // From here the pill lets the mouse through, until a pointer moves more than a pixel away from
    // where the tool's is.
    setIsUserPointing(false);
    const notice = (event: PointerEvent) => {
      const current = model.get();

      if (current && !isWhereToolIs(event, current)) {
        setIsUserPointing(true);
      }
    };
    addEventListener("pointermove", notice, true);

    return () => removeEventListener("pointermove", notice, true);
  }, [x, y, model]);

  useEffect(() => {
    if (!isPeeked) {
      return undefined;
    }

    // The pill's element holds the terminal button too, so going from the status line to the
    // terminal keeps it open. Leaving both closes it.
    const follow = (event: PointerEvent) =>
      peek.pointerMoved({
        x: event.clientX,
        y: event.clientY,
        overThePill: Boolean(pill.current && event.composedPath().includes(pill.current)),
      });
    addEventListener("pointermove", follow, true);

    return () => {
      removeEventListener("pointermove", follow, true);
      // Also clears a timer that still runs, so a terminal that is no longer offered can't open
      // late.
      peek.close();
    };
  }, [isPeeked, peek]);

  // Stands below the hooks, because React needs the same hooks in each render.
  if (!view || !(view.driving || view.over)) {
    return null;
  }

  // An attribute is absent rather than "false", as `|| undefined` drops it. The drive code passes
  // the names `data-untouchable` and `data-tool-pressing` to a script in the page before it
  // presses, so they have to change in both places. Dismissing hides the pill but not the guides,
  // and the pill comes back when driving is over.
  return (
    <div
      data-ai-tool-driving
      data-unseen={view.hidden || undefined}
      data-untouchable={view.peek.untouchable || !isUserPointing || undefined}
      data-tool-pressing={view.toolPressing || undefined}
    >
      {view.driving && view.guidesShown && <DrivingCues {...view.cues} />}
      {((view.driving && !view.driving.dismissed) || view.over) && (
        <div className="DrivingPill" {...forUserAlone} ref={pill}>
          <Pill view={view} perform={perform} peek={peek} />
        </div>
      )}
    </div>
  );
});

export const drivingIndicatorInjectable = getInjectable({
  id: "ai-tool-driving-indicator",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => DrivingIndicator,
});
