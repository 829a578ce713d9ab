import { computed, type IComputedValue } from "mobx";
import type { JsonSchema } from "#core/ai-engine/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import { getScopedKindId, getTokenOfKinds, toKindName } from "#core/container/scoped-kinds.ts";
import {
  getComputedChannel,
  getMessageChannel,
  getRequestChannel,
} from "#core/messaging/contracts.ts";

// What the user's AI tools may have the application do, or ask it. Features of every floor offer something.

type InputAndOutput<Input, Output> = { readonly input: Input; readonly output: Output };

export type AskAiFunctionKind<Input = unknown, Output = unknown> = TypedSpecifier<
  InputAndOutput<Input, Output>,
  string
>;

/** Both cross a socket as JSON: `getAskAiFunctionKind<{ name: string }, void>()("open-backup")` */
export const getAskAiFunctionKind =
  <Input, Output = void>() =>
  (kind: string): AskAiFunctionKind<Input, Output> =>
    toKindName("Ask AI function", kind);

/** Names a function among all: two features may call theirs alike. */
export const getAskAiFunctionId = getScopedKindId;

/** One conversation of the user with an AI tool. */
export type AskAiConversation = { readonly id: string };

export type AskAiFunctionCall = {
  readonly conversation?: AskAiConversation | undefined;
  readonly mcpClient?: { readonly id: string; readonly name: string } | undefined;
  /** Aborts as soon as nobody waits for the answer any more. */
  readonly signal?: AbortSignal | undefined;
};

/** A rejection tells the caller by its message why it failed. */
type Invoke<Input, Output> = (input: Input, call: AskAiFunctionCall) => Promise<Output>;
type IsOfferedTo = (conversation: AskAiConversation | undefined) => IComputedValue<boolean>;

type Texts = {
  readonly description: string;
  readonly inputDescription: string;
  readonly outputDescription: string;
};

export type AskAiFunction = Texts & {
  /** What doesn't match it never reaches the function, and the caller is told why. */
  readonly inputSchema?: JsonSchema | undefined;
  readonly kind: string;
  readonly scopeIds: ScopeIds;
  readonly offeredIn: "every-conversation" | "own-conversations";
  readonly isOfferedTo: IsOfferedTo;
  readonly invoke: Invoke<never, unknown>;
};

/** A function by its kind, and then by the scopes that it is registered in. */
export const askAiFunctionInjectionToken =
  getTokenOfKinds<() => Invoke<never, unknown>>("ask-ai-function");

export const askAiFunctionDeclarationInjectionToken = getInjectionToken2<() => AskAiFunction>({
  id: "ask-ai-function-declaration",
  cardinality: "zero-or-many",
})();

const always = computed(() => true);

/**
 * Offers a function. The texts are all that an AI tool knows of it:
 *
 *     export const openBackupFunctionBunch = getAskAiFunctionInjectableBunch({
 *       kind: openBackupFunctionKind,
 *       offeredIn: "every-conversation",
 *       description: "Shows a backup …",
 *       inputDescription: "`name` (string): the backup.",
 *       outputDescription: "Nothing.",
 *       invoke: { instantiate: (di) => () => async ({ name }) => … },
 *     });
 */
export const getAskAiFunctionInjectableBunch = <Input, Output>({
  kind: typedKind,
  offeredIn,
  offeredWhile,
  inputSchema,
  invoke,
  ...texts
}: Texts & {
  readonly kind: AskAiFunctionKind<Input, Output>;
  readonly offeredIn: AskAiFunction["offeredIn"];
  readonly offeredWhile?: Instantiable<() => IsOfferedTo>;
  readonly inputSchema?: JsonSchema;
  readonly invoke: Instantiable<() => Invoke<NoInfer<Input>, NoInfer<Output>>>;
}) => {
  const kind: string = typedKind;

  for (const [name, text] of [
    ["description", texts.description],
    ["input description", texts.inputDescription],
    ["output description", texts.outputDescription],
  ]) {
    if (!text?.trim()) {
      throw new Error(
        `Tried to declare Ask AI function "${kind}" with a blank ${name}, but the assistant decides by it what the function is for.`,
      );
    }
  }

  const invocation = getInjectableForInstantiable(`ask-ai-function-${kind}-invoke`, invoke);
  const offer =
    offeredWhile && getInjectableForInstantiable(`ask-ai-function-${kind}-offered`, offeredWhile);

  return getInjectableBunch({
    _private: getInjectableBunch({ invocation, offer }),
    invoke: getInjectable2({
      id: `ask-ai-function-${kind}`,
      injectionToken: ({ scopeIds }) =>
        askAiFunctionInjectionToken.for(kind).for(scopeIds) as AnyToken,
      instantiate: (di) => di.inject(invocation),
    }),
    declaration: getInjectable2({
      id: `ask-ai-function-declaration-${kind}`,
      injectionToken: askAiFunctionDeclarationInjectionToken as AnyToken,
      consumptions: [askAiFunctionInjectionToken],
      instantiate: (di) => () => ({
        ...texts,
        kind,
        scopeIds: di.scopeIds,
        offeredIn,
        inputSchema,
        isOfferedTo: offer ? di.inject(offer)() : () => always,
        invoke: di.inject(askAiFunctionInjectionToken.for(kind).for(di.scopeIds))(),
      }),
    }),
  });
};

/** The extension that has registered something in some scopes, or nothing for the application itself. */
export const askAiFunctionOwnerInjectionToken = getInjectionToken2<
  () => (scopeIds: ScopeIds) => { readonly name: string } | undefined
>({ id: "ask-ai-function-owner", cardinality: "zero-or-one" })();

/** Tells the AI tool of a conversation, in its folder, which functions it may call. */
export const writeAskAiFunctionSkillsInjectionToken = getInjectionToken2<
  () => (options: {
    readonly directory: string;
    readonly scopeIds?: ScopeIds | undefined;
  }) => Promise<void>
>({ id: "write-ask-ai-function-skills", cardinality: "zero-or-one" })();

// Tools call main, and functions run in the application window.

export type AskAiFunctionInvocationRequest = {
  readonly requestId: string;
  readonly functionId: string;
  readonly input: unknown;
  /** The id of the conversation that asks. */
  readonly conversation?: string | undefined;
  readonly mcpClient?: AskAiFunctionCall["mcpClient"];
};

export type AskAiFunctionOutcome =
  | { readonly outcome: "returned"; readonly value: unknown }
  | { readonly outcome: "failed"; readonly reason: string }
  | { readonly outcome: "unknown-function" }
  | { readonly outcome: "not-offered" };

export type AskAiFunctionInvocationReport = { readonly requestId: string } & (
  | { readonly status: "started" | "running" }
  | { readonly status: "finished"; readonly outcome: AskAiFunctionOutcome }
);

export const askAiFunctionInvocationRequestChannel =
  getMessageChannel<AskAiFunctionInvocationRequest>("ask-ai-function-invocation-request");

/** Nobody waits for the answer to a request any more. */
export const askAiFunctionInvocationCancellationChannel = getMessageChannel<
  Pick<AskAiFunctionInvocationRequest, "requestId">
>("ask-ai-function-invocation-cancellation");

/** An MCP client has left, whether it was just being answered or not. */
export const mcpClientLeftChannel = getMessageChannel<{ readonly id: string }>("mcp-client-left");

export const askAiFunctionInvocationReportChannel =
  getRequestChannel<AskAiFunctionInvocationReport>("ask-ai-function-invocation-report");

/** How often the window reports that a function still runs. */
export const askAiFunctionStillRunningIntervalMs = 5000;

/** Where AI tools call functions, on the socket of the command line. */
export const askAiFunctionInvocationPath = "/ask-ai/functions/invoke";

export type AskAiFunctionOfferedToMcp = Texts & {
  readonly functionId: string;
  readonly toolName: string;
  readonly ownerName: string;
};

export const askAiFunctionsOfferedToMcpChannel = getComputedChannel<
  readonly AskAiFunctionOfferedToMcp[]
>("ask-ai-functions-offered-to-mcp");
