import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { join } from "node:path";
import { once } from "es-toolkit";
import { noop } from "#core/utilities/values/defined.ts";

/** In turns of the engine: enough for lists of a hundred thousand hosts, and over in a blink. */
const workLimit = 1_000;
const memoryLimit = 64 * 1024 * 1024;
const timeLimit = 10_000;

/**
 * Lets a proxy script (PAC) say how to reach an address. Such scripts come from the network, so each runs in
 * an engine of its own, which knows only the functions of proxy scripts: they look up hosts, and no more.
 */
export const askProxyScript = async (script: string, address: string): Promise<string> => {
  const { createPacResolver } = await import("pac-resolver");
  const { QuickJS } = await import("quickjs-wasi");
  const end = performance.now() + timeLimit;
  let work = 0;

  // It is left to the garbage collector: a look-up that the script doesn't wait for still ends in it.
  const engine = await QuickJS.create({
    wasm: await readEngine(),
    memoryLimit,
    interruptHandler: () => ++work > workLimit || performance.now() > end,
  });

  // What else an address holds, such as a token, a script could tell others by the hosts that it looks up.
  const origin = `${new URL(address).origin}/`;

  return createPacResolver(engine, script, { sandbox: { alert: noop } })(origin);
};

const readEngine = once(() =>
  readFile(createRequire(join(import.meta.dirname, "any")).resolve("quickjs-wasi/quickjs.wasm")),
);
