import type { ComponentType } from "react";
import { getInjectionTokenComponent } from "#core/container/components/injection-token-component.tsx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { DockTabProps } from "#workspace/dock/contracts.ts";
import {
  getNavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";

// Terminals in the dock of a cluster: of this computer, of a container, or of a node

/** The type that such tabs have in the dock. */
export const terminalDockTabType = "terminal";

export type LocalTerminal = {
  readonly kind: "local";
  /** Names who tells in the line above the terminal what it is for, and what he is given. */
  readonly labelledAs: string;
  readonly labelledMetadata: unknown;
};

export type PodTerminal = {
  readonly kind: "pod";
  readonly podName: string;
  readonly namespace: string;
  readonly containerName: string;
  /** A new shell, or the program that runs in the container. */
  readonly kubectlCmd: "exec" | "attach";
};

export type NodeTerminal = { readonly kind: "node"; readonly nodeName: string };

export type ClusterTerminal = (LocalTerminal | PodTerminal | NodeTerminal) & {
  readonly clusterId: string;
};

/** Opens a new tab in the dock of a cluster: `(await di.inject(token, clusterId))()` */
export const showLocalTerminalTabInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (options?: {
    readonly title?: string;
    readonly labelledAs?: string;
    readonly labelledMetadata?: unknown;
  }) => Promise<DockTabProps>
>({ id: "show-local-terminal-tab", cardinality: "one" })();

export const showPodTerminalTabInjectionToken = getInjectionToken2<
  (clusterId: string) => (target: Omit<PodTerminal, "kind">) => Promise<DockTabProps>
>({ id: "show-pod-terminal-tab", cardinality: "one" })();

export const showNodeTerminalTabInjectionToken = getInjectionToken2<
  (clusterId: string) => (target: Omit<NodeTerminal, "kind">) => Promise<DockTabProps>
>({ id: "show-node-terminal-tab", cardinality: "one" })();

export type PodShellNavigationParams = {
  readonly clusterId: string;
  readonly ref: { readonly namespace: string; readonly name: string };
  /** The pod's first one unless given. */
  readonly container?: string;
};

export const podShellNavigationTargetKind =
  getNavigationTargetKind<PodShellNavigationParams>()("pod-shell");

/** Takes the user to a new shell in a container, connecting its cluster first. */
export const navigateToPodShellInjectionToken = navigateToInjectionToken.for(
  podShellNavigationTargetKind,
);

/**
 * Leaves the keyboard to whatever has it until the user himself gives it to the terminal of a tab. For terminals
 * that he hasn't opened: he may be typing elsewhere, and his Enter would run what stands there.
 */
export const keepKeyboardFromTerminalTabInjectionToken = getServiceInjectionToken<
  (tab: DockTabProps) => void
>("keep-keyboard-from-terminal-tab");

/** Types a text into a terminal as the user would. It waits until the shell is there. */
export const sendCommandToTerminalTabInjectionToken = getServiceInjectionToken<
  (
    tab: DockTabProps,
    text: string,
    options?: {
      /** Whether the shell runs it at once. */
      readonly enter?: boolean;
    },
  ) => Promise<void>
>("send-command-to-terminal-tab");

/**
 * Types a text into a terminal where a shell waits for a command, and nothing of one is written. Elsewhere it does
 * nothing: the text would go to a program, or become a part of the user's line. Tells whether it did.
 */
export const typeAtPromptOfTerminalTabInjectionToken = getServiceInjectionToken<
  (tab: DockTabProps, text: string) => Promise<boolean>
>("type-at-prompt-of-terminal-tab");

/** Runs a command in a new local terminal. */
export const execCommandInLocalTerminalTabInjectionToken = getInjectionToken2<
  (clusterId: string) => (
    command: string,
    options?: {
      readonly title?: string;
      readonly labelledAs?: string;
      readonly labelledMetadata?: unknown;
    },
  ) => Promise<DockTabProps>
>({ id: "exec-command-in-local-terminal-tab", cardinality: "one" })();

/** The target of a tab's terminal, once it is known. */
export const getTerminalOfTabInjectionToken =
  getServiceInjectionToken<(tab: DockTabProps) => Promise<ClusterTerminal | undefined>>(
    "get-terminal-of-tab",
  );

export type TerminalLabelProps = DockTabProps & {
  readonly clusterId: string;
  readonly metadata: unknown;
};

/**
 * Says above a terminal what it is for: `terminalInfoLabelInjectionToken.for("terminal")`. Nodes have "node",
 * containers "shell-to-pod" and "attach-to-pod", local terminals what they were opened with.
 */
export const terminalInfoLabelInjectionToken = getInjectionToken2<
  () => ComponentType<TerminalLabelProps>
>({ id: "terminal-info-label", cardinality: "zero-or-many" })();

/** The icon of local terminals. */
export const localTerminalDockTabIconInjectionToken = getInjectionTokenComponent<object>({
  id: "local-terminal-dock-tab-icon",
});
