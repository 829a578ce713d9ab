/*
 * Reads a program's output until a line tells the address it listens on, and gives that address's
 * port. One promise is settled by whichever comes first: an address, the end of the stream or an
 * abort. Whatever the outcome, the listeners are removed, and a failure carries the text read so
 * far.
 */
import { provide } from "#core/container/injectable.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { result } from "#core/utilities/results/result.ts";
import { GetPortFromStreamError, getPortFromStreamInjectionToken } from "./contracts.ts";

/** "127.0.0.1:8080", "[::1]:8080" */
const portOf = (address: string) => Number(URL.parse(`s://${address.trim()}`)?.port);

export const getPortFromStreamInjectable = provide(
  getPortFromStreamInjectionToken,
  () =>
    async ({ stream, lineRegex, signal }) => {
      const logLines: string[] = [];
      const { promise: port, resolve, reject } = Promise.withResolvers<number>();

      const read = (chunk: Uint8Array | string) => {
        const text = typeof chunk === "string" ? chunk : new TextDecoder().decode(chunk);
        logLines.push(text);
        // Some expressions go on where their last match ended.
        lineRegex.lastIndex = 0;
        // The expression has to name a group "address". Text without a match is only kept for the
        // error, and the reading goes on.
        const address = lineRegex.exec(text)?.groups?.address;

        if (address && portOf(address)) {
          resolve(portOf(address));
        } else if (address) {
          reject(new Error(`"${address}" has no port`));
        }
      };

      const failAtEnd = () =>
        reject(new Error("Failed to find port due to stream closing before being found."));

      const stopListening = onAbort(signal, () =>
        reject(Object.assign(createAbortError(), { cause: signal.reason })),
      );

      // With a signal that has aborted before, the stream isn't touched, and the error has no
      // lines.
      if (!signal.aborted) {
        stream.on("data", read);
        stream.on("end", failAtEnd);
      }

      try {
        return result.ok(await port);
      } catch (cause) {
        return result.error(new GetPortFromStreamError(logLines, cause));
      } finally {
        // Without this, a long-lived signal would keep a listener for each search, and later
        // output would still be gathered.
        stopListening();
        stream.off("data", read);
        stream.off("end", failAtEnd);
      }
    },
);
