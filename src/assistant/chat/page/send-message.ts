/*
 * Sends a user's message to the agent and records everything that comes of it in the conversation.
 * A send shows the question, adds implicit contexts to it, gathers skills and directives, and then
 * streams the answer through a writer while skill calls are tracked in `calls`. The finished
 * answer joins `messages` only at the end, whether it completed, was cancelled or failed after
 * calling skills. Calls that need approval wait in a shared map until the user answers or the send
 * is aborted. Each send registers a canceller, which the conversation and the closing window can
 * use.
 */
import { observable, runInAction } from "mobx";
import {
  type AiChatEvent,
  onAiChatAbortMessageInjectionToken,
  onAiChatErrorInjectionToken,
  onAiChatReceiveMessageInjectionToken,
  onAiChatSendMessageInjectionToken,
  onAiChatSkillFailureInjectionToken,
  onAiChatSkillSuccessInjectionToken,
  sendMessageToAssistantInjectionToken,
  sendMessageToAssistantLifecycle,
  universalAiChatKind,
} from "#core/ai-chat/contracts.ts";
import {
  aiSkillInjectionToken,
  callAgentForInjectionToken,
  type SkillInvocationEvent,
} from "#core/ai-engine/contracts.ts";
import {
  AiModelInstantiationError,
  getUserFriendlyErrorMessage,
} from "#core/ai-engine/errors/contracts.ts";
import {
  type ChatMessage,
  type ContextPart,
  getCancellationMessage,
  getCutOffMessage,
  getErrorMessage,
  type HiddenInstructionPart,
  isSkillInvocationPart,
  userMessageKind,
} from "#core/ai-engine/messages/contracts.ts";
import { onClosingOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { type RunnableToken, runManyInjectionToken } from "#core/run-many/contracts.ts";
import { onAbort, rejectPromiseBy } from "#core/utilities/events/abort.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createAnswerWriter } from "./answer-writer.ts";
import { conversationInjectable, type SkillCallStatus } from "./conversation.ts";
import { getDirectivesInjectable, getImplicitContextsInjectable } from "./model-instructions.ts";

/** The calls that wait for the user, by their ids. */
export const pendingConfirmationsInjectable = make("pending-ai-skill-confirmations", () =>
  observable.map<string, { readonly confirm: () => void; readonly cancel: () => void }>([], {
    deep: false,
  }),
);

/** The functions that end each message that is being answered, in whatever conversation. */
export const runningSendsInjectable = make(
  "running-sends-of-ai-chats",
  () => new Set<() => Promise<void>>(),
);

/**
 * Contexts are drawn in the user's message; hidden instructions become parts that its component
 * leaves out.
 */
type UserMessageOptions = {
  readonly contexts: readonly ContextPart[];
  readonly hiddenInstructions: readonly string[];
};

const getUserMessage = (
  id: string,
  text: string,
  { contexts, hiddenInstructions }: UserMessageOptions,
): ChatMessage => ({
  kind: userMessageKind,
  id,
  messageParts: [
    { id: `text-of(${id})`, kind: "text", text },
    ...contexts,
    ...toHiddenParts(`instruction-of(${id})`, hiddenInstructions),
  ],
});

/**
 * Ids come from the given prefix and the position: `instruction-of(m1)` with two texts gives
 * `instruction-of(m1)/0` and `instruction-of(m1)/1`. Callers use different prefixes, so
 * instructions and implicit contexts of one message don't collide.
 */
const toHiddenParts = (id: string, texts: readonly string[]): readonly HiddenInstructionPart[] =>
  texts.map((text, index) => ({ id: `${id}/${index}`, kind: "hidden-instruction", text }));

export const sendMessageToAssistantInjectable = getInjectable({
  id: "send-message-to-assistant",
  injectionToken: sendMessageToAssistantInjectionToken,
  lifecycle: sendMessageToAssistantLifecycle,
  instantiate: (di, { conversationId, kind }) => {
    const conversation = di.inject(conversationInjectable, conversationId);
    const confirmations = di.inject(pendingConfirmationsInjectable);
    const running = di.inject(runningSendsInjectable);
    const callAgentFor = di.inject(callAgentForInjectionToken);
    const getRandomId = di.inject(getRandomIdInjectionToken);
    const logError = di.inject(logErrorInjectionToken);
    const runMany = di.inject(runManyInjectionToken);
    const getImplicitContexts = di.inject(getImplicitContextsInjectable);
    const getDirectives = di.inject(getDirectivesInjectable);

    /** Whoever listens can't end an answer by a fault of his own. */
    const tell = async <Event>(
      token: { readonly for: (kind: string) => RunnableToken<Event> },
      event: Event,
    ) => {
      try {
        // The await inside the `try` is what lets a rejected handler be caught here. Callers that
        // await `tell` wait for the handlers; those that use `void` go on at once.
        await runMany(token.for(kind))(event);
      } catch (error) {
        logError("[AI CHAT]: A handler of an event has failed", error);
      }
    };

    // The random id keeps errors apart when the same user message fails more than once.
    const getErrorOf = (userMessageId: string, error: unknown) =>
      getErrorMessage(
        `error-for(${userMessageId}/${getRandomId()})`,
        getUserFriendlyErrorMessage(error),
      );

    const send = async (
      userMessageId: string,
      text: string,
      options: UserMessageOptions,
      signal: AbortSignal,
    ) => {
      const { messages, calls, usage } = await conversation.untilLoaded();
      // Profile and mode are read once, after loading, so a change of settings during the answer
      // doesn't affect this send.
      const profile = asNonReactive(conversation.profile);
      const modeId = asNonReactive(conversation.mode)?.id ?? "";
      const userMessage = getUserMessage(userMessageId, text, options);

      // Without a profile no handlers are told and no agent is called. The question is still
      // shown, with the error below it.
      if (!profile) {
        const error = new AiModelInstantiationError(
          "It looks like Ostrel AI hasn't been configured yet. Please check your settings to enable AI support.",
        );
        runInAction(() => messages.push(userMessage, getErrorOf(userMessageId, error)));

        return;
      }

      // This object is the base of every later event of the send. Its `userMessage` stays the one
      // without implicit contexts, because those are put into a new object further down.
      const event: AiChatEvent = {
        conversationId,
        aiProfile: profile,
        aiChatModeId: modeId,
        userMessage,
      };

      // Handlers finish before the question appears among the messages.
      await tell(onAiChatSendMessageInjectionToken, event);
      runInAction(() => messages.push(userMessage));

      const writer = createAnswerWriter(conversation.answers, userMessageId);

      // An unknown call id is ignored. The error message is replaced along with the status, so
      // leaving it out clears an earlier one.
      const setStatus = (
        callId: string,
        status: SkillCallStatus | undefined,
        errorMessage?: string,
      ) => {
        const call = calls.get(callId);

        if (call) {
          runInAction(() => calls.set(callId, { ...call, status, errorMessage }));
        }
      };

      const onSkillInvocation = ({ skill, invocation, confirmation }: SkillInvocationEvent) => {
        const { id } = invocation;

        // The call is stored before its part is written, and both in one action, so whatever draws
        // the new part can already find the call's status.
        runInAction(() => {
          calls.set(id, {
            skill: { name: skill.kind, description: skill.description },
            invocation,
            status: confirmation.isRequired ? "confirmation-required" : "pending",
          });
          writer.writePart({ id, kind: "skill-invocation", skillName: skill.kind });

          if (!confirmation.isRequired) {
            return;
          }

          // The waiting entry is removed and the status set before the agent gets the answer, so a
          // reaction of the agent finds the call already marked `pending` or `denied`.
          const answerWith = (status: SkillCallStatus, answer: () => void) => () =>
            runInAction(() => {
              confirmations.delete(id);
              setStatus(id, status);
              answer();
            });

          confirmations.set(id, {
            confirm: answerWith("pending", confirmation.confirm),
            cancel: answerWith("denied", confirmation.cancel),
          });
          // An aborted send can no longer use an answer, so the question to the user is withdrawn
          // at once. The status is settled later by `endCallsOf`.
          onAbort(signal, () => runInAction(() => void confirmations.delete(id)));
        });
      };

      /** What was never approved was never run, and what ran has no result. */
      const endCallsOf = ({ messageParts }: ChatMessage) => {
        for (const { id } of messageParts.filter(isSkillInvocationPart)) {
          // Only unfinished calls change: `pending` becomes `failure` and `confirmation-required`
          // becomes `denied`. A call that succeeded has no status and is left as it is, as are
          // those already failed or denied. Callers run this inside an action, since it changes
          // the observable map.
          const status = calls.get(id)?.status;

          if (status === "confirmation-required" || status === "pending") {
            confirmations.delete(id);
            setStatus(id, status === "pending" ? "failure" : "denied");
          }
        }
      };

      // Gathering contexts takes no abort signal, so the race is what lets a cancel end the wait.
      // The gathering itself runs on and its result is dropped.
      try {
        // The way to a cluster may take a while, and the user wants to see his question meanwhile.
        const implicitContexts = await Promise.race([
          getImplicitContexts({ conversationId, kind }),
          rejectPromiseBy(signal),
        ]);
        const messageParts = [
          ...userMessage.messageParts,
          ...toHiddenParts(`context-of(${userMessageId})`, implicitContexts),
        ];
        // The message already shown is replaced by a copy with the hidden contexts. It is looked
        // up by id because the list may have changed during the wait.
        runInAction(() => {
          const index = messages.findIndex(({ id }) => id === userMessageId);
          messages.splice(index, 1, { ...userMessage, messageParts });
        });

        // Skills of this kind of chat come before those of every chat, both for the current mode.
        // Their kinds then decide which skill directives are gathered.
        const skills = [kind, universalAiChatKind].flatMap((chatKind) =>
          di.injectMany(aiSkillInjectionToken.for(chatKind).for(modeId)),
        );
        const directives = await getDirectives({
          kind,
          modeId,
          profile,
          skillKinds: skills.map((skill) => skill.kind),
        });

        const { usage: used, cutOffReason } = await callAgentFor({
          onFragment: writer.writeText,
          onSkillInvocation,
          // Success clears the status, which is how `endCallsOf` later knows that the call is
          // finished.
          onSkillSuccess: (success) => {
            setStatus(success.invocation.id, undefined);
            void tell(onAiChatSkillSuccessInjectionToken, { ...event, ...success });
          },
          onSkillFailure: (failure) => {
            const { id, errorMessage } = failure.invocation;

            // A denial by the user must not turn into a failure when the agent reports the denied
            // call as failed.
            if (calls.get(id)?.status !== "denied") {
              setStatus(id, "failure", errorMessage);
            }

            // Not awaited, so slow handlers don't hold up the agent.
            void tell(onAiChatSkillFailureInjectionToken, { ...event, ...failure });
          },
          onMessagesLeftOut: conversation.readFrom,
        })({
          messages: messages.slice(),
          abortSignal: signal,
          aiProfileId: profile.id,
          skills,
          directives,
        });

        const { inputTokens, outputTokens } = used;
        const assistantMessage = writer.read();
        // Usage is stored under the answer's id before the answer is pushed, so the token count is
        // there when the message is first drawn from the list.
        runInAction(() => usage.set(assistantMessage.id, { inputTokens, outputTokens }));
        // The answer is read without ending the writer, so handlers get it before it moves into
        // the messages.
        await tell(onAiChatReceiveMessageInjectionToken, {
          ...event,
          assistantMessage,
          usage: used,
        });
        // Ending the writer and pushing its message share one action, so observers see a single
        // change. A notice about a cut-off follows the answer it concerns.
        runInAction(() => {
          messages.push(writer.end());

          if (cutOffReason) {
            messages.push(getCutOffMessage(assistantMessage.id, cutOffReason));
          }
        });
      } catch (error) {
        // The signal decides, not the kind of error: whatever is thrown after an abort counts as a
        // cancellation. The partial answer is kept even if it is only text.
        if (signal.aborted) {
          await tell(onAiChatAbortMessageInjectionToken, event);
          runInAction(() => {
            const answer = writer.end();
            endCallsOf(answer);
            messages.push(answer, getCancellationMessage(answer.id));
          });
        } else {
          await tell(onAiChatErrorInjectionToken, { ...event, error });
          // Here, unlike after a cancel, an answer of text alone is dropped. One with skill calls
          // is kept, with its open calls settled first, and the error comes last.
          runInAction(() => {
            const answer = writer.end();

            // The user has to know what was done.
            if (answer.messageParts.some(isSkillInvocationPart)) {
              endCallsOf(answer);
              messages.push(answer);
            }

            messages.push(getErrorOf(userMessageId, error));
          });
        }
      }
    };

    // The returned promise settles with `send`. Most failures become messages there, but one from
    // before its `try`, such as a failed loading, rejects and reaches the caller.
    return async (userMessageId, text, { contexts = [], hiddenInstructions = [] } = {}) => {
      const controller = new AbortController();
      const options = { contexts, hiddenInstructions };
      const sending = send(userMessageId, text, options, controller.signal);

      // Aborting is not enough: the canceller also waits until the send has settled, by which time
      // the partial answer is among the messages. It swallows a rejection, as the original caller
      // receives that.
      const cancel = async () => {
        controller.abort();
        await sending.catch(noop);
      };
      // No await lies between starting the send and registering here, so no other code gets a turn
      // while the send is without a canceller. Both sets hold the same function: one for this
      // conversation, the other for all.
      conversation.cancellers.add(cancel);
      running.add(cancel);

      try {
        await sending;
      } finally {
        conversation.cancellers.delete(cancel);
        running.delete(cancel);
      }
    };
  },
});

/** Keeps what there is of the answers that are being written as the window closes. */
export const endAnswersWithWindowInjectable = getInjectable({
  id: "end-ai-answers-with-window",
  injectionToken: onClosingOfApplicationInjectionToken,
  // Waits for every canceller, so partial answers are in their conversations before this handler
  // is done. A send that fails doesn't cut the wait for the others short.
  instantiate: (di) => ({
    run: () => Promise.all(Array.from(di.inject(runningSendsInjectable), (cancel) => cancel())),
  }),
});
