import { once } from "node:events";
import { createServer, type IncomingHttpHeaders, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";

// A stand-in for services that run large language models. It speaks the streams of OpenAI (both its chat
// completions and its responses) and of Anthropic, and says what a test has written down for it.

export type ScriptedCall = {
  readonly name: string;
  readonly parameters: unknown;
  /** Counted by the server unless given. */
  readonly id?: string;
};

export type ScriptedAnswer = {
  /** The pieces of the answer's text, in their order. */
  readonly text?: string | readonly string[];
  /** In milliseconds, after each piece. */
  readonly pause?: number;
  /** What the model wants to have done. It is asked again with the results. */
  readonly calls?: readonly ScriptedCall[];
  /** Why a chat completion ends, where it is not complete. */
  readonly finish?: "length" | "content_filter";
  /** Ends the connection after the text. */
  readonly breaksOff?: boolean;
  /** Answers with this status in place of a text. */
  readonly status?: number;
  /** Sent as it is, in place of a stream. */
  readonly rubbish?: string;
  readonly usage?: { readonly input: number; readonly output: number };
};

export type ModelRequest = {
  readonly path: string;
  readonly headers: IncomingHttpHeaders;
  /** Texts of all that the model was told, as JSON. */
  readonly body: string;
};

/** Answers each request by the script, whose last line is repeated for all that follow. */
export const startModelServer = async (
  script: readonly ScriptedAnswer[] | ((request: ModelRequest) => ScriptedAnswer),
) => {
  const requests: ModelRequest[] = [];
  let callCount = 0;

  const server = createServer(async (request, response) => {
    if (request.method !== "POST") {
      // Lists of models: who only wants to know whether his key works asks for them.
      response.setHeader("content-type", "application/json");
      response.end('{"object":"list","data":[]}');

      return;
    }

    const asked = { path: request.url ?? "", headers: request.headers, body: await text(request) };
    const answer =
      typeof script === "function"
        ? script(asked)
        : (script[Math.min(requests.length, script.length - 1)] ?? {});
    requests.push(asked);

    if (answer.status) {
      // Who tries again need not wait for it.
      const headers = { "content-type": "application/json", "retry-after-ms": "1" };
      response.writeHead(answer.status, headers);
      response.end(JSON.stringify({ error: { message: `The script says ${answer.status}.` } }));

      return;
    }

    response.writeHead(200, { "content-type": "text/event-stream" });

    if (answer.rubbish !== undefined) {
      response.end(answer.rubbish);

      return;
    }

    const protocol = protocols.find(({ path }) => path.test(asked.path)) ?? completions;
    const send = createSender(response);
    const calls = (answer.calls ?? []).map((call) => {
      callCount += 1;

      return { id: `call_${callCount}`, ...call, json: JSON.stringify(call.parameters) };
    });

    protocol.begin(send);

    for (const piece of [answer.text ?? []].flat()) {
      protocol.write(send, piece);
      await setTimeout(answer.pause ?? 0);

      if (response.destroyed) {
        return;
      }
    }

    if (answer.breaksOff) {
      response.destroy();

      return;
    }

    protocol.end(send, calls, answer);
    response.end();
  });

  server.listen(0, "127.0.0.1");
  await once(server, "listening");

  return {
    /** Where OpenAI has "https://api.openai.com/v1". */
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`,
    requests,
    stop: async () => {
      server.closeAllConnections();
      server.close();
      await once(server, "close");
    },
  };
};

type Send = (data: object | string, event?: string) => void;
type Call = ScriptedCall & { readonly id: string; readonly json: string };

const usualUsage = { input: 100, output: 20 };

type Protocol = {
  readonly path: RegExp;
  readonly begin: (send: Send) => void;
  readonly write: (send: Send, text: string) => void;
  readonly end: (send: Send, calls: readonly Call[], answer: ScriptedAnswer) => void;
};

const createSender =
  (response: ServerResponse): Send =>
  (data, event) =>
    response.write(
      `${event ? `event: ${event}\n` : ""}data: ${typeof data === "string" ? data : JSON.stringify(data)}\n\n`,
    );

const chunk = (delta: object, finish_reason: string | null = null) => ({
  id: "completion",
  object: "chat.completion.chunk",
  created: 0,
  model: "scripted",
  choices: [{ index: 0, delta, finish_reason }],
});

const completions: Protocol = {
  path: /\/chat\/completions/,
  begin: (send) => send(chunk({ role: "assistant", content: "" })),
  write: (send, content) => send(chunk({ content })),
  end: (send, calls, { usage: { input, output } = usualUsage, finish }) => {
    for (const [index, { id, name, json }] of calls.entries()) {
      const tool = { index, id, type: "function", function: { name, arguments: json } };
      send(chunk({ tool_calls: [tool] }));
    }

    send(chunk({}, finish ?? (calls.length > 0 ? "tool_calls" : "stop")));
    send({
      ...chunk({}),
      choices: [],
      usage: { prompt_tokens: input, completion_tokens: output, total_tokens: input + output },
    });
    send("[DONE]");
  },
};

const responses: Protocol = {
  path: /\/responses/,
  begin: (send) => {
    send({
      type: "response.created",
      response: { id: "response", created_at: 0, model: "scripted" },
    });
    send({
      type: "response.output_item.added",
      output_index: 0,
      item: { type: "message", id: "message" },
    });
  },
  write: (send, delta) =>
    send({ type: "response.output_text.delta", item_id: "message", output_index: 0, delta }),
  end: (send, calls, { usage: { input, output } = usualUsage }) => {
    send({
      type: "response.output_item.done",
      output_index: 0,
      item: { type: "message", id: "message" },
    });

    for (const [index, { id, name, json }] of calls.entries()) {
      const item = { type: "function_call", id: `item_${id}`, call_id: id, name, arguments: json };
      send({ type: "response.output_item.added", output_index: index + 1, item });
      send({
        type: "response.output_item.done",
        output_index: index + 1,
        item: { ...item, status: "completed" },
      });
    }

    send({
      type: "response.completed",
      response: { usage: { input_tokens: input, output_tokens: output } },
    });
  },
};

const messages: Protocol = {
  path: /\/messages/,
  begin: (send) => {
    const message = {
      id: "message",
      type: "message",
      role: "assistant",
      model: "scripted",
      content: [],
      usage: { input_tokens: 0, output_tokens: 0 },
    };
    send({ type: "message_start", message }, "message_start");
    send(
      { type: "content_block_start", index: 0, content_block: { type: "text", text: "" } },
      "content_block_start",
    );
  },
  write: (send, written) =>
    send(
      { type: "content_block_delta", index: 0, delta: { type: "text_delta", text: written } },
      "content_block_delta",
    ),
  end: (send, calls, { usage: { input, output } = usualUsage }) => {
    send({ type: "content_block_stop", index: 0 }, "content_block_stop");

    for (const [place, { id, name, json }] of calls.entries()) {
      const index = place + 1;
      const content_block = { type: "tool_use", id, name, input: {} };
      const delta = { type: "input_json_delta", partial_json: json };
      send({ type: "content_block_start", index, content_block }, "content_block_start");
      send({ type: "content_block_delta", index, delta }, "content_block_delta");
      send({ type: "content_block_stop", index }, "content_block_stop");
    }

    const delta = {
      stop_reason: calls.length > 0 ? "tool_use" : "end_turn",
      stop_sequence: null,
    };
    const usage = { input_tokens: input, output_tokens: output };
    send({ type: "message_delta", delta, usage }, "message_delta");
    send({ type: "message_stop" }, "message_stop");
  },
};

const protocols = [completions, responses, messages];
