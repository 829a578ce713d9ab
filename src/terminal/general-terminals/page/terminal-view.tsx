/*
 * Shows a terminal session in the page, or a placeholder with two actions while a sub-window shows
 * it. The choice is reactive, so closing that window mounts the real view, which opens the session
 * by its id or finds it already open. A spinner stands in until the session is there, and a
 * failure to open is shown as text. A view attaches the session's emulator to its element and
 * detaches it on unmounting, which does not end the session.
 */
import { observer } from "mobx-react";
import { type ComponentProps, use, useEffect, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { hasToolActedLast } from "#desktop/page/dialogs/leave-typing-out.ts";
import { EndedShell, TerminalToolbar } from "#terminal/emulator/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import {
  ArrowOutwardIcon,
  KeyboardReturnIcon,
  OpenInBrowserIcon,
} from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { dockTabTakesFocusContext } from "#workspace/dock/contracts.ts";
import {
  getTerminalSessionMark,
  Terminal2,
  TerminalOfKindHost,
  TerminalStarting,
} from "../contracts.ts";
import {
  findSessionElsewhereInjectable,
  windowsOfSessionsInjectable,
} from "./sessions-elsewhere.ts";
import { type TerminalSessionOfWindow, terminalSessionsInjectable } from "./terminal-sessions.ts";
import { TerminalToolbarItems } from "./toolbar-items.tsx";

const Starting = () => (
  <InfoPanel>
    <Spinner $size="xl" />
  </InfoPanel>
);

/** Stands in the place of a session that has a window of its own. */
const ElsewherePlaceholder = ({ sessionId }: { readonly sessionId: string }) => {
  const { focus, restore } = useInject(windowsOfSessionsInjectable);

  return (
    <InfoPanel>
      <OpenInBrowserIcon $size="xl" />
      <Span>In its own window</Span>
      <Div $flex={{ gap: "xs" }}>
        <Button plain $tooltip="Bring the window forward" $onClick={() => focus(sessionId)}>
          <ArrowOutwardIcon $size="m" /> Focus
        </Button>
        <Button
          plain
          $tooltip="Close the window, and show it here"
          $onClick={() => restore(sessionId)}
        >
          <KeyboardReturnIcon $size="m" /> Restore
        </Button>
      </Div>
    </InfoPanel>
  );
};

const Screen = observer(
  ({
    session,
    sessionId,
  }: {
    readonly session: TerminalSessionOfWindow;
    readonly sessionId: string;
  }) => {
    const container = useRef<HTMLDivElement>(null);
    // A ref rather than a dependency of the effect below, since a change in who takes focus should
    // not detach the terminal and attach it again.
    const takesFocus = useRef(false);
    takesFocus.current = use(dockTabTakesFocusContext);

    useEffect(() => {
      const element = container.current as HTMLDivElement;
      session.attachTo(element);

      // In a dock, the user may have turned to something else while the shell started.
      if ((takesFocus.current || !element.closest(".Dock")) && !hasToolActedLast()) {
        // A dock tab that does not take focus is left alone, while a terminal outside a dock gets
        // focus whatever the context says. Both give way when `hasToolActedLast()` is true.
        session.emulator.focus();
      }

      // Detaches the emulator alone; session and shell live on for the next view that attaches.
      return session.detach;
    }, [session]);

    return (
      <>
        <div className="TerminalView" {...getTerminalSessionMark(sessionId)} ref={container} />
        {session.hasEnded.get() && <EndedShell restart={session.restart} />}
      </>
    );
  },
);

/**
 * Opens the session for this view. `kindId` and `input` are split off for the toolbar, and the
 * rest goes to `open`.
 */
const TerminalOfWindow = ({ kindId, input, ...toOpen }: ComponentProps<typeof Terminal2>) => {
  const { sessionId } = toOpen;
  const sessions = useInject(terminalSessionsInjectable);
  // `toOpen` is a new object at each render. Through the ref the effect gets the newest one
  // without having to run again for it; another `sessionId` does make it run again.
  const latest = useRef(toOpen);
  latest.current = toOpen;
  const [state, setState] = useState<{
    readonly session?: TerminalSessionOfWindow;
    readonly failure?: string;
  }>({});
  const { session, failure } = state;

  useEffect(() => {
    let isGone = false;
    // Opening may finish after the view has gone. The result is then ignored here, while the
    // session stays open for a view that asks for it later.
    const show = (next: typeof state) => isGone || setState(next);

    sessions.open({ ...latest.current, sessionId }).then(
      (opened) => show({ session: opened }),
      (error) => show({ failure: formatUnknownError(error) }),
    );

    return () => {
      isGone = true;
    };
  }, [sessions, sessionId]);

  if (failure !== undefined) {
    return <InfoPanel>{failure}</InfoPanel>;
  }

  return session ? (
    <Div $flex={{ direction: "vertical" }} $height="full">
      <TerminalToolbar emulator={session.emulator}>
        <TerminalToolbarItems
          sessionId={sessionId}
          workingDirectory={session.startup.workingDirectory}
          kindId={kindId}
          input={input}
        />
      </TerminalToolbar>
      <Screen session={session} sessionId={sessionId} />
    </Div>
  ) : (
    <TerminalStarting />
  );
};

/**
 * The map behind this lookup is filled by a listener for the application window, so in a
 * sub-window it stays empty and the terminal itself is shown. In the application window, a session
 * that moves to a sub-window has its terminal unmounted here, and closing that window brings it
 * back.
 */
const Terminal = observer((props: ComponentProps<typeof Terminal2>) =>
  useInject(findSessionElsewhereInjectable)(props.sessionId) ? (
    <ElsewherePlaceholder sessionId={props.sessionId} />
  ) : (
    <TerminalOfWindow {...props} />
  ),
);

export const terminal2Injectable = getInjectable({
  id: "terminal-2",
  injectionToken: Terminal2,
  instantiate: () => Terminal,
});

export const terminalStartingInjectable = getInjectable({
  id: "terminal-starting",
  injectionToken: TerminalStarting,
  instantiate: () => Starting,
});

export const terminalOfKindHostInjectable = getInjectable({
  id: "terminal-of-kind-host",
  injectionToken: TerminalOfKindHost,
  // The same component as for `Terminal2`, so the switch to the placeholder works alike for both
  // tokens.
  instantiate: () => Terminal,
});

/**
 * The terminal takes the height that the toolbar leaves. Without `min-height: 0` a flex item would
 * not shrink below the height of its content.
 */
export const terminalViewStylesheet = asStylesheet({
  id: "terminal/general-terminals",
  css: ".TerminalView { flex: 1; min-height: 0 }",
});
