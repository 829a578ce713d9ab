/*
 * Draws a terminal tab of the dock: the search toolbar, a line that says what it is connected to,
 * the emulator, and an offer of another shell once the old one has ended. The tab's data owns the
 * emulator, so mounting and unmounting only attach and detach its element, and what it shows
 * outlives the view. The observer components redraw as the target, the running terminal and its
 * end become known.
 */
import { observer } from "mobx-react";
import { use, useEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { hasToolActedLast } from "#desktop/page/dialogs/leave-typing-out.ts";
import {
  type Emulator,
  EndedShell,
  TerminalToolbar,
  terminalSearchInputId,
} from "#terminal/emulator/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { getShortcutForFocusingFocusableItemBunch } from "#ui/components/shortcuts/focus-shortcuts.ts";
import { Div } from "#ui/elements/elements.ts";
import {
  type DockTabProps,
  dockShortcutScope,
  dockTabTakesFocusContext,
} from "#workspace/dock/contracts.ts";
import { getDockTabInjectableBunch } from "#workspace/dock/declaring/contracts.ts";
import {
  type ClusterTerminal,
  localTerminalDockTabIconInjectionToken,
  terminalDockTabType,
  terminalInfoLabelInjectionToken,
} from "../contracts.ts";
import { terminalTabData, useLocalTerminalLabelledMetadata } from "./tab-data.ts";

/**
 * Picks the name of the label and its metadata by kind. A pod terminal with "attach" gives
 * "attach-to-pod" with the names of pod, container and namespace; a local one brings no metadata
 * here.
 */
const describe = (terminal: ClusterTerminal) => {
  switch (terminal.kind) {
    case "local":
      return { labelledAs: terminal.labelledAs };
    case "node":
      return { labelledAs: "node", metadata: { node: terminal.nodeName } };
    case "pod":
      return {
        labelledAs: terminal.kubectlCmd === "exec" ? "shell-to-pod" : "attach-to-pod",
        metadata: {
          name: terminal.podName,
          container: terminal.containerName,
          namespace: terminal.namespace,
        },
      };
  }
};

/** Says what the terminal is connected to. */
const TerminalInfo = observer(
  ({ tab, terminal }: { readonly tab: DockTabProps; readonly terminal: ClusterTerminal }) => {
    const ofLocalTerminal = useLocalTerminalLabelledMetadata(tab);
    // The default applies to local terminals, whose description has no metadata; theirs is what
    // the tab was opened with.
    const { labelledAs, metadata = ofLocalTerminal } = describe(terminal);
    // Takes the first label registered for the name. Without one the line is left out.
    const [Label] = useInject(computedInjectManyInjectionToken)(
      terminalInfoLabelInjectionToken.for(labelledAs),
    ).get();

    return (
      Label && (
        <Div
          $padding={{ vertical: "xs", horizontal: "m" }}
          $border={{ bottom: { width: "xxs", color: "grey60" } }}
          $font={{ size: "s", noWrap: true }}
          $flexChild="fixed"
          $overflow="hidden"
        >
          <Label {...tab} clusterId={terminal.clusterId} metadata={metadata} />
        </Div>
      )
    );
  },
);

const TerminalView = ({
  tab,
  emulator,
}: {
  readonly tab: DockTabProps;
  readonly emulator: Emulator;
}) => {
  const { mayTakeKeyboard } = useInject(terminalTabData.data, tab);
  const container = useRef<HTMLDivElement>(null);
  const takesFocus = use(dockTabTakesFocusContext);

  useEffect(() => {
    emulator.attachTo(container.current as HTMLDivElement);

    return emulator.detach;
  }, [emulator]);

  // Stands after the attaching effect because React runs the effects of a component in order, and
  // an element outside the page cannot take the focus.
  useEffect(() => {
    // The user may have come by clicking into the search. Its switches only look after the focus of a tab that went.
    const isSearching = container.current?.parentElement?.querySelector("input:focus");

    // `mayTakeKeyboard` is asked when the effect runs, not at rendering, so a `keepKeyboard`
    // called in between still counts.
    if (takesFocus && !isSearching && mayTakeKeyboard() && !hasToolActedLast()) {
      emulator.focus();
    }
  }, [emulator, takesFocus, mayTakeKeyboard]);

  return <div className="ClusterTerminal" ref={container} />;
};

const TerminalTab = observer((tab: DockTabProps) => {
  const { terminal, running } = useInject(terminalTabData.data, tab);
  const shown = terminal.get();
  const { api, emulator } = running.get() ?? {};

  const restart = () => {
    api?.restart();
    // Lets the user type into the new shell without clicking into the terminal first.
    emulator?.focus();
  };

  return (
    <Div $flex={{ direction: "vertical" }} $height="full">
      <TerminalToolbar emulator={emulator} />
      {shown && <TerminalInfo tab={tab} terminal={shown} />}
      {emulator ? <TerminalView tab={tab} emulator={emulator} /> : <Spinner $margin="auto" />}
      {api?.hasEnded.get() && <EndedShell restart={restart} />}
    </Div>
  );
});

export const focusTerminalSearchShortcut = getShortcutForFocusingFocusableItemBunch({
  scope: dockShortcutScope,
  focusableId: terminalSearchInputId,
});

/**
 * `min-height: 0` lets the flex item shrink below the height of its content; otherwise the
 * terminal would overflow a low dock.
 */
export const terminalTabStylesheet = asStylesheet({
  id: "terminal/cluster-terminals",
  css: ".ClusterTerminal { flex: 1; min-height: 0 }",
});

export const terminalTab = getDockTabInjectableBunch({
  type: terminalDockTabType,
  Icon: localTerminalDockTabIconInjectionToken,
  Component: TerminalTab,
});
