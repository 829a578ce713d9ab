import { readFile } from "node:fs/promises";
import { getInjectable } from "#core/container/injectable.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";

/** Where networks offer their script to those who weren't told an address. */
const agreedAddress = "http://wpad/wpad.dat";
const timeLimit = 5_000;

/** Gives the text of a proxy script. It is not reached through a proxy itself. */
export const loadProxyScriptInjectable = getInjectable({
  id: "load-proxy-script",
  causesSideEffects: true,
  instantiate: (di) => {
    const getCAs = di.inject(getCAsInjectionToken);

    return async (address: string): Promise<string> => {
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
  },
});
