/*
 * Gathers the functions that features declare and decides which caller may use which of them.
 * Running, offering over MCP and writing skills share this one decision, so they agree on it.
 * Owners are looked up by scope, both for a function and for the conversation that calls it, and
 * the two names are compared. The values are read from MobX at each call, so a computed or autorun
 * around them follows changes.
 */
import { computed } from "mobx";
import { askAiConversationsInjectionToken } from "#core/ask-ai/contracts.ts";
import {
  type AskAiFunction,
  askAiFunctionDeclarationInjectionToken,
  askAiFunctionOwnerInjectionToken,
  getAskAiFunctionId,
} from "#core/ask-ai-functions/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";

type OfferedFunction = { readonly id: string; readonly declaration: AskAiFunction };

/** The functions of all features that are there now. */
export const offeredFunctionsInjectable = make("offered-ask-ai-functions", (di) => {
  const declarations = di.inject(computedInjectManyInjectionToken)(
    askAiFunctionDeclarationInjectionToken,
  );

  // The id comes from the kind and the scopes, so two declarations that share both get the same
  // id, and a lookup by id finds the first.
  return computed((): readonly OfferedFunction[] =>
    declarations.get().map((declaration) => ({
      id: getAskAiFunctionId(declaration.kind, declaration.scopeIds),
      declaration,
    })),
  );
});

/** The extension that some scopes belong to, by its name. Read reactively. */
export const ownerOfScopesInjectable = make("owner-of-ask-ai-scopes", (di) => {
  const owners = di.inject(computedInjectManyInjectionToken)(askAiFunctionOwnerInjectionToken);

  // Only the first registered resolver is asked. The result is undefined without scopes, without a
  // resolver, or when the resolver knows no owner. Callers that show or report a name take
  // undefined to mean the application itself.
  return (scopeIds: ScopeIds | undefined) => scopeIds && owners.get().at(0)?.(scopeIds)?.name;
});

/** The extension that has started a running conversation. */
export const ownerOfConversation = make("owner-of-ask-ai-conversation", (di) => {
  const conversations = di.inject(computedInjectManyInjectionToken)(
    askAiConversationsInjectionToken,
  );

  // Looks through the conversations of all lists that are there now. An id that none of them has
  // gives undefined, just like a conversation that no extension has started.
  return (conversationId: string) =>
    di.inject(ownerOfScopesInjectable)(
      conversations
        .get()
        .flatMap((list) => list.get())
        .find(({ id }) => id === conversationId)?.scopeIds,
    );
});

type Caller = {
  readonly conversationId?: string | undefined;
  /** Of the extension that has started the conversation. */
  readonly ownerName?: string | undefined;
};

/** Whether a caller may use a function now. */
export const isOfferedToInjectable = make("is-ask-ai-function-offered-to", (di) => {
  const ownerOf = di.inject(ownerOfScopesInjectable);

  return (declaration: AskAiFunction, { conversationId, ownerName }: Caller): boolean => {
    // The declaration has the first word, and is told undefined when the call comes from outside
    // of a conversation.
    const isOffered = declaration
      .isOfferedTo(conversationId === undefined ? undefined : { id: conversationId })
      .get();

    // A function that is not for every conversation needs one that its own extension has started:
    // one of "Acme" works in a conversation of "Acme", but not in one of another extension. Two
    // undefined names match too, so a function without an owner works in a conversation without
    // one. The check for an id keeps callers without a conversation from passing that way.
    return (
      isOffered &&
      (declaration.offeredIn === "every-conversation" ||
        (conversationId !== undefined && ownerName === ownerOf(declaration.scopeIds)))
    );
  };
});
