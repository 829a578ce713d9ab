/*
 * Runs a function in the application window when main asks for it, and reports back how it goes. A
 * request is reported as started, matched to a declaration, checked for permission and for its
 * input, and then run as soon as the user pauses typing. While it waits and runs, repeated reports
 * keep main from giving it up. An AbortController for each request lies in a shared map, through
 * which a cancellation message reaches the running function. Refusals and errors of the function
 * become outcomes, so main gets an answer for them too.
 */
import { isNull, isPlainObject, omitBy } from "es-toolkit";
import { validateJsonSchemaInjectionToken } from "#core/ai-engine/contracts.ts";
import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import {
  type AskAiFunction,
  type AskAiFunctionInvocationRequest,
  type AskAiFunctionOutcome,
  askAiFunctionInvocationCancellationChannel,
  askAiFunctionInvocationReportChannel,
  askAiFunctionInvocationRequestChannel,
  askAiFunctionStillRunningIntervalMs,
} from "#core/ask-ai-functions/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  isOfferedToInjectable,
  offeredFunctionsInjectable,
  ownerOfConversation,
  ownerOfScopesInjectable,
} from "./functions.ts";

/** What ends the functions that run, by the ids of their requests. */
export const runningInvocationsInjectable = make(
  "running-ask-ai-function-invocations",
  () => new Map<string, AbortController>(),
);
/** Some tools write null for what they leave out. */
const toInput = (given: unknown, { inputSchema }: AskAiFunction) =>
  inputSchema && isPlainObject(given) ? omitBy(given, isNull) : (given ?? {});

/** Says in words what is wrong with the input of a function, or gives nothing. */
export const findWrongInputInjectable = make("find-wrong-input-of-ask-ai-function", (di) => {
  const validate = di.inject(validateJsonSchemaInjectionToken);

  return (input: unknown, { inputSchema, inputDescription }: AskAiFunction) => {
    // The type "object" is a default that the schema's own type overrides. Without a schema, the
    // empty one accepts any input.
    const validation = validate(input, inputSchema ? { type: "object", ...inputSchema } : {});

    if (validation.isOk) {
      return undefined;
    }

    // The first character of the path is cut off: "/city" with "must be string" reads as "city"
    // must be string. An empty path means the whole input, and the sentence begins with "It".
    const violations = validation.error.map(
      ([path, message]) => `${path ? `"${path.slice(1)}"` : "It"} ${message}.`,
    );

    return `The input is wrong. ${violations.join(" ")} The input: ${inputDescription}`;
  };
});

/** Runs a function for an AI tool, and keeps main informed. */
export const invokeForAssistant = make("invoke-ask-ai-function-for-assistant", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const running = di.inject(runningInvocationsInjectable);

  return async ({
    requestId,
    functionId,
    input: given,
    conversation,
    mcpClient,
  }: AskAiFunctionInvocationRequest): Promise<void> => {
    const controller = new AbortController();
    const { signal } = controller;
    // Registered before the first await, so that a cancellation can find the request even while
    // "started" is still on its way.
    running.set(requestId, controller);
    // Main allows only a short time for the beginning, so this goes out before any lookup or
    // check. The function does not run until the report has been answered.
    await request(askAiFunctionInvocationReportChannel, { requestId, status: "started" });

    // Looked up outside of run, because the telemetry below needs the declaration as well.
    const declaration = di
      .inject(offeredFunctionsInjectable)
      .get()
      .find(({ id }) => id === functionId)?.declaration;

    const run = async (): Promise<AskAiFunctionOutcome> => {
      if (!declaration) {
        return { outcome: "unknown-function" };
      }

      const caller = {
        conversationId: conversation,
        ownerName:
          conversation === undefined ? undefined : di.inject(ownerOfConversation)(conversation),
      };

      // Checked again at the time of the call, since a skill file or a client's list of tools may
      // be older than the current state.
      if (!di.inject(isOfferedToInjectable)(declaration, caller)) {
        return { outcome: "not-offered" };
      }

      // Nulls have to go before validation, or a property left out as null would break a schema
      // that wants a string. With a schema, { a: 1, b: null } becomes { a: 1 }, while nulls deeper
      // inside stay. Without one, an object is passed as it is, and a missing input becomes {}.
      const input = toInput(given, declaration);
      const wrongInput = di.inject(findWrongInputInjectable)(input, declaration);

      if (wrongInput) {
        return { outcome: "failed", reason: wrongInput };
      }

      // Begins before the wait for the user, so that a long wait does not look to main like a lost
      // window.
      const timer = setInterval(() => {
        // The next one may get through.
        request(askAiFunctionInvocationReportChannel, { requestId, status: "running" }).catch(
          () => {},
        );
      }, askAiFunctionStillRunningIntervalMs);

      try {
        const call = {
          conversation: conversation === undefined ? undefined : { id: conversation },
          mcpClient,
          signal,
        };
        // What it shows would take the keyboard from him.
        await di.inject(userInputInjectionToken).untilPause(signal);
        // The wait may end because of a cancellation, and then the function must not begin. From
        // here on, a cancellation reaches the function only through the signal in its call.
        signal.throwIfAborted();

        // The await has to stay inside the try. Without it, a rejected promise would miss the
        // catch, and the interval would end while the function still runs.
        return { outcome: "returned", value: await declaration.invoke(input as never, call) };
      } catch (error) {
        return { outcome: "failed", reason: formatUnknownError(error) };
      } finally {
        clearInterval(timer);
      }
    };

    const outcome = await run();
    // From here on, a cancellation for this id finds nothing and has no effect.
    running.delete(requestId);

    // Tells the kind of outcome, but not the input, the value or the reason. For an unknown
    // function there is no declaration, so the name, the kind and the place it is offered in are
    // left out.
    di.inject(tellTelemetryInjectionToken)({
      name: "ask-ai-functions",
      action: "invoke",
      userInteraction: false,
      params: {
        ...(declaration && {
          extensionName: di.inject(ownerOfScopesInjectable)(declaration.scopeIds) ?? "ostrel",
          kind: declaration.kind,
          offeredIn: declaration.offeredIn,
        }),
        outcome: outcome.outcome,
        origin: mcpClient ? "mcp-server" : "ask-ai",
      },
    });

    // Sent after a cancellation too. Main has dropped its entry by then and ignores the report.
    await request(askAiFunctionInvocationReportChannel, { requestId, status: "finished", outcome });
  };
});

export const invocationRequestListenerInjectable = getMessageChannelListenerInjectable({
  id: "invoke-ask-ai-function",
  channel: askAiFunctionInvocationRequestChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => di.inject(invokeForAssistant),
});

export const invocationCancellationListenerInjectable = getMessageChannelListenerInjectable({
  id: "cancel-ask-ai-function",
  channel: askAiFunctionInvocationCancellationChannel,
  tags: [applicationWindowOnly],
  // An id that is unknown or already finished is passed over. Aborting only raises the signal, and
  // the entry is removed by the run itself.
  getHandler:
    (di) =>
    ({ requestId }) =>
      di.inject(runningInvocationsInjectable).get(requestId)?.abort(),
});
