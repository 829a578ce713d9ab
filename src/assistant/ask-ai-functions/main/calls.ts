/*
 * Turns an incoming call into an invocation in the application window, and its outcome into a
 * status code with a body. The route and the command go through the same answering function, so
 * checks and messages are alike; they differ in how the input arrives and how the answer leaves.
 * Both hand on an abort signal, so the invocation can end when the caller goes away.
 */
import { text } from "node:stream/consumers";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import {
  type AskAiFunctionOutcome,
  askAiFunctionInvocationPath,
} from "#core/ask-ai-functions/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  type CliContext,
  registerCommandInjectionToken,
  routeInjectionToken,
} from "#shell/command-line/main/contracts.ts";
import { invokeAskAiFunctionInApplicationWindowInjectionToken } from "../contracts.ts";
import { callFunctionCommand } from "../invocation-script.ts";

// AI tools call functions on the command-line socket, by a request or by the command-line client.

type Answer = { readonly code: number; readonly body: { readonly [name: string]: unknown } };

/**
 * What is no string becomes `""`, so an `id` of 5 is treated like a missing one.
 */
const trimmed = (value: unknown) => (isString(value) ? value.trim() : "");

/**
 * An undefined outcome falls to the default case and gives 503: the window didn't start the
 * function in time. A function that failed gives 500 with its reason.
 */
const toAnswer = (id: string, outcome: AskAiFunctionOutcome | undefined): Answer => {
  const refuse = (code: number, message: string) => ({ code, body: { message } });

  switch (outcome?.outcome) {
    case "returned":
      return { code: 200, body: { value: outcome.value } };
    case "unknown-function":
      return refuse(404, `No function "${id}" is offered to Ask AI.`);
    case "not-offered":
      return refuse(403, `The function "${id}" is not offered to this conversation right now.`);
    case "failed":
      return refuse(500, outcome.reason);
    default:
      return refuse(
        503,
        "Ostrel did not run the function. Its window is not open, or Ask AI functions are not available in this Ostrel.",
      );
  }
};

export const answerCallInjectable = make("answer-call-of-ask-ai-function", (di) => {
  const invoke = di.inject(invokeAskAiFunctionInApplicationWindowInjectionToken);

  return async (payload: unknown, signal?: AbortSignal): Promise<Answer> => {
    // A null or undefined payload becomes an empty object, so it ends in the 400 below instead of
    // a TypeError.
    const call = (payload ?? {}) as { id?: unknown; input?: unknown; conversation?: unknown };
    const functionId = trimmed(call.id);

    if (!functionId) {
      return { code: 400, body: { message: "Name the function as `id`." } };
    }

    // A blank conversation counts as none, so the window gets undefined and not an id that matches
    // nothing.
    const conversation = trimmed(call.conversation) || undefined;

    return toAnswer(
      functionId,
      await invoke({ functionId, input: call.input, conversation }, signal),
    );
  };
});

export const askAiFunctionInvokeRouteInjectable = getInjectable({
  id: "ask-ai-function-invoke-route",
  injectionToken: routeInjectionToken,
  instantiate: (di) => ({
    method: "POST" as const,
    path: askAiFunctionInvocationPath,
    handler: async ({ payload }, { response, signal }) => {
      const { code, body } = await di.inject(answerCallInjectable)(payload, signal);

      return response(body).code(code);
    },
  }),
});

const runCall =
  (answer: (payload: unknown, signal: AbortSignal) => Promise<Answer>) =>
  async (context: CliContext) => {
    const {
      args: [id, conversation, given],
      stdin,
      stdout,
      stderr,
    } = context;
    const leaving = new AbortController();
    // Listens before standard input is read, so a client that leaves meanwhile is noticed too.
    context.once("abort", () => leaving.abort());
    // `-` reads standard input to its end. A missing argument or empty text becomes `null`, since
    // empty text is no JSON.
    const input = json.parse((given === "-" ? await text(stdin) : given) || "null");

    if (!input.isOk) {
      stderr.write("The input is no JSON.\n");
      throw new Error("The input is no JSON");
    }

    const { code, body } = await answer({ id, conversation, input: input.value }, leaving.signal);

    // The caller reads the message on standard error, and the throw ends the command with an
    // error.
    if (code !== 200) {
      stderr.write(`${body.message}\n`);
      throw new Error(String(body.message));
    }

    // An undefined value prints nothing, while null prints `null`, so the two can be told apart.
    stdout.write(body.value === undefined ? "" : `${JSON.stringify(body.value, null, 2)}\n`);
  };

export const registerCallFunctionCommandInjectable = getInjectable({
  id: "register-call-function-command",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  // Registers in `run` and not while being made, so injecting this alone adds no command.
  instantiate: (di) => ({
    run: () =>
      di.inject(registerCommandInjectionToken)({
        use: `${callFunctionCommand} <function-id> <conversation-id> <input>`,
        short: "Call a function for an AI tool",
        long: "Has Ostrel do or tell something for an AI tool. The input is JSON, or - to read it from standard input.",
        flags: [],
        hidden: true,
        run: runCall(di.inject(answerCallInjectable)),
      }),
  }),
});
