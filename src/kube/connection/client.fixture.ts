import { once } from "node:events";
import { Agent, type AgentOptions, request as openRequest } from "node:https";
import { type MessagePort, parentPort } from "node:worker_threads";

// Asks for something whenever it is told to, in a thread of its own, and tells how many bytes have come.

export type Download = {
  readonly address: string;
  readonly security: AgentOptions;
  readonly headers?: Readonly<Record<string, string>>;
};

const agents = new Map<string, Agent>();

const download = async ({ address, security, headers = {} }: Download) => {
  const { origin } = new URL(address);
  const agent = agents.get(origin) ?? new Agent({ ...security, keepAlive: true });
  agents.set(origin, agent);
  const [response] = await once(openRequest(address, { agent, headers }).end(), "response");
  let bytes = 0;

  for await (const chunk of response) {
    bytes += chunk.length;
  }

  return bytes;
};

type Message = { readonly wanted: Download; readonly port: MessagePort };

parentPort?.on("message", async ({ wanted, port }: Message) => {
  port.postMessage(await download(wanted));
});
