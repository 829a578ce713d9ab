import type { ComponentType } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import {
  getScopedKindId,
  getTokenOfKind,
  parseScopedKindId,
  toKindName,
} from "#core/container/scoped-kinds.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

// Terminals that any feature can open, in tabs of their own or in its views. Those in the docks of clusters
// are others. Kinds of terminals are declared by `declaring/`.

/** The input that opens a terminal of a kind. It is kept for the next start, so it is plain data. */
export type TerminalInput = readonly unknown[];

/** The name of a kind of terminals. For the compiler it is also about what they open with. */
export type TerminalKind<Input extends TerminalInput = TerminalInput> = TypedSpecifier<
  Input,
  string
>;

/** `export const noteKind = getTerminalKind<[noteId: string]>()("note")` */
export const getTerminalKind =
  <Input extends TerminalInput = []>() =>
  (kind: string): TerminalKind<Input> =>
    toKindName("terminal", kind);

/** Names a kind to everybody, as it belongs to the scope that registers it. */
export const getTerminalKindId = getScopedKindId;
export const parseTerminalKindId = parseScopedKindId;

export type TerminalStartup = {
  readonly title: string;
  /** The user's home folder, unless given. */
  readonly workingDirectory?: string | undefined;
  /** Added to that of the shell. */
  readonly environment?: EnvironmentVariables | undefined;
  /** Runs when the shell first starts. */
  readonly command?: string | undefined;
  /** Runs in its place when the shell starts once more, as after a restart. */
  readonly resumeCommand?: string | undefined;
  /** Nothing that was started in it outlives it, not even what ignores the end of a terminal. */
  readonly endsAll?: boolean | undefined;
  /** Opening a terminal of the kind brings forward the one that was opened with the same key. */
  readonly reuseKey?: string | undefined;
};

// What each kind registers, on a token for the kind and then for its scopes:
//
//     const openNote = di.inject(openTerminalInjectionToken.for(noteKind).for(di.scopeIds))();
//     await openNote(noteId);

export type StartTerminal<Input extends TerminalInput> = (
  ...input: Input
) => MaybePromise<TerminalStartup>;

export const terminalStartupInjectionToken = getInjectionToken2<() => StartTerminal<never>>({
  id: "terminal-startup",
  cardinality: "zero-or-many",
})(<Input extends TerminalInput>(kind: TerminalKind<Input>) =>
  getTokenOfKind<() => StartTerminal<Input>>("terminal-startup", kind),
);

/** Opens a terminal in a tab of its own, and resolves once it is there. */
export const openTerminalInjectionToken = getInjectionToken2<
  () => (...input: never) => Promise<void>
>({ id: "open-terminal", cardinality: "zero-or-many" })(
  <Input extends TerminalInput>(kind: TerminalKind<Input>) =>
    getTokenOfKind<() => (...input: Input) => Promise<void>>("open-terminal", kind),
);

export type TerminalOfKindProps<Input extends TerminalInput = TerminalInput> = {
  /** Names one shell, which is the same wherever and whenever it is shown. Unique among all terminals. */
  readonly sessionId: string;
  readonly input: Input;
};

/** A terminal of a kind, for any view. */
export const terminalOfKindInjectionToken = getInjectionToken2<
  () => ComponentType<TerminalOfKindProps<never>>
>({ id: "terminal-of-kind", cardinality: "zero-or-many" })(
  <Input extends TerminalInput>(kind: TerminalKind<Input>) =>
    getTokenOfKind<() => ComponentType<TerminalOfKindProps<Input>>>("terminal-of-kind", kind),
);

export type EveryTerminalToolbarItemProps = {
  readonly sessionId: string;
  readonly workingDirectory?: string | undefined;
};

export type TerminalToolbarItemProps<Input extends TerminalInput = TerminalInput> =
  EveryTerminalToolbarItemProps & { readonly input: Input };

export type TerminalToolbarItem<Props> = {
  /** Items without one stand last. */
  readonly orderNumber?: number | undefined;
  readonly Component: ComponentType<Props>;
};

/** Controls above the terminals of a kind. */
export const terminalToolbarItemInjectionToken = getInjectionToken2<
  () => TerminalToolbarItem<TerminalToolbarItemProps<never>>
>({ id: "terminal-toolbar-item", cardinality: "zero-or-many" })(
  <Input extends TerminalInput>(kind: TerminalKind<Input>) =>
    getTokenOfKind<() => TerminalToolbarItem<TerminalToolbarItemProps<Input>>>(
      "terminal-toolbar-item",
      kind,
      "zero-or-many",
    ),
);

/** Controls above every terminal. */
export const everyTerminalToolbarItemInjectionToken = getInjectionToken2<
  () => TerminalToolbarItem<EveryTerminalToolbarItemProps>
>({ id: "every-terminal-toolbar-item", cardinality: "zero-or-many" })();

export type TerminalTabIconProps<Input extends TerminalInput = TerminalInput> = {
  readonly input: Input;
  readonly $size: TShirtSize;
};

export type TerminalTabIcon<Input extends TerminalInput> = {
  readonly Component: ComponentType<TerminalTabIconProps<Input>>;
};

/** Stands in the tabs of a kind in the place of the terminal's own icon. */
export const terminalTabIconInjectionToken = getInjectionToken2<() => TerminalTabIcon<never>>({
  id: "terminal-tab-icon",
  cardinality: "zero-or-many",
})(<Input extends TerminalInput>(kind: TerminalKind<Input>) =>
  getTokenOfKind<() => TerminalTabIcon<Input>>("terminal-tab-icon", kind, "zero-or-many"),
);

/** Handles the links of terminals that were made for this kind of handlers, but for those of the web. */
export const terminalLinkHandlerInjectionToken = getInjectionToken2<
  () => (link: string) => unknown
>({ id: "terminal-link-handler", cardinality: "zero-or-many" })((kind: string) =>
  getInjectionToken2<() => (link: string) => unknown>({
    id: `terminal-link-handler-${kind}`,
    speciality: kind,
    cardinality: "zero-or-many",
  })(),
);

/** Told whenever the user types into a terminal, in whatever window. */
export const terminalUserInputListenerInjectionToken = getInjectionToken2<
  () => (input: { readonly sessionId: string }) => unknown
>({ id: "terminal-user-input-listener", cardinality: "zero-or-many" })();

/** The mark of the element that a session is shown in. */
export const getTerminalSessionMark = (sessionId: string) => ({ "data-session-id": sessionId });

/** The session of the terminal that an element is in, if it is in any. */
export const findTerminalSessionId = (element: unknown): string | undefined =>
  element instanceof Element
    ? (element.closest("[data-session-id]")?.getAttribute("data-session-id") ?? undefined)
    : undefined;

// What can be done with terminals

export type TerminalToPresent = {
  readonly kindId: string;
  readonly input: TerminalInput;
  readonly startup: TerminalStartup;
};

export const presentTerminalInjectionToken =
  getServiceInjectionToken<(terminal: TerminalToPresent) => Promise<void>>("present-terminal");

/** Shows the place that a session has in a view, and tells whether it has one there. */
export const revealTerminalInjectionToken = getInjectionToken2<
  () => (sessionId: string) => MaybePromise<boolean>
>({ id: "reveal-terminal", cardinality: "zero-or-many" })();

/** Brings a session to the user's eyes, wherever it is. Tells whether it is anywhere. */
export const showTerminalInjectionToken =
  getServiceInjectionToken<(sessionId: string) => Promise<boolean>>("show-terminal");

/** Ends the shell for good. The next terminal of the same id begins anew. */
export const destroyTerminalSessionInjectionToken = getServiceInjectionToken<
  (sessionId: string) => void
>("destroy-terminal-session");

/** The data that it takes to go on with a session that is shown in another window. */
export type TerminalResumption = {
  readonly workingDirectory?: string | undefined;
  readonly resumeCommand?: string | undefined;
  readonly env?: EnvironmentVariables | undefined;
};

export const terminalSessionsElsewhereInjectionToken = getServiceInjectionToken<{
  readonly resumptionOf: (sessionId: string) => TerminalResumption | undefined;
}>("terminal-sessions-elsewhere");

// Components

/** A terminal with its toolbar. */
export const Terminal2 = getInjectionTokenComponent2<{
  readonly sessionId: string;
  readonly getStartup: () => MaybePromise<TerminalStartup>;
  /** Who handles its links, as they are told by `terminalLinkHandlerInjectionToken`. */
  readonly linkHandlerKind?: string | undefined;
  /** What it is a terminal of. Contributions for the kind then show above it. */
  readonly kindId?: string | undefined;
  readonly input?: TerminalInput | undefined;
}>({ id: "terminal-2" })();

/** A live copy of another terminal, to look at only. */
export const TerminalMirror = getInjectionTokenComponent2<{
  readonly sessionId: string;
  readonly $className?: string | undefined;
}>({ id: "terminal-mirror" })();

export const TerminalStarting = getInjectionTokenComponent2<object>({ id: "terminal-starting" })();

export const TerminalOfKindHost = getInjectionTokenComponent2<{
  readonly sessionId: string;
  readonly kindId: string;
  readonly input: TerminalInput;
  readonly getStartup: () => MaybePromise<TerminalStartup>;
}>({ id: "terminal-of-kind-host" })();
