import { readFile } from "node:fs/promises";
import { getInjectable } from "#core/container/injectable.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";

/** Where networks offer their script to those who weren't told an address. */
const agreedAddress = "http://wpad/wpad.dat";
const timeLimit = 5_000;
/** All hosts share a script for so long, and its absence: otherwise every request would wait for it. */
const lifetime = 15_000;

/** Gives the text of a proxy script. It is not reached through a proxy itself. */
export const loadProxyScriptInjectable = getInjectable({
  id: "load-proxy-script",
  causesSideEffects: true,
  instantiate: (di) => {
    const getCAs = di.inject(getCAsInjectionToken);

    const load = async (address: string) => {
      const url = new URL(address || agreedAddress);

      if (url.protocol === "file:") {
        return readFile(url, "utf8");
      }

      const { Agent, fetch } = await import("undici");
      const ca = await getCAs();
      const response = await fetch(url, {
        dispatcher: new Agent({ pipelining: 0, connect: { ...(ca && { ca: [...ca] }) } }),
        signal: AbortSignal.timeout(timeLimit),
      });

      if (!response.ok) {
        throw new Error(`The proxy script could not be loaded: ${response.status}`);
      }

      return response.text();
    };

    let last:
      | { readonly address: string; readonly askedAt: number; readonly script: Promise<string> }
      | undefined;

    return (address: string): Promise<string> => {
      if (last?.address !== address || performance.now() - last.askedAt > lifetime) {
        last = { address, askedAt: performance.now(), script: load(address) };
      }

      return last.script;
    };
  },
});
