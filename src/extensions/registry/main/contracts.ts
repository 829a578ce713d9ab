import { PassThrough, type Readable } from "node:stream";
import type { Options } from "npm-registry-fetch";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** The options by which the libraries of npm ask our registry, by the user's proxies. */
export const registryOptionsInjectionToken =
  getServiceInjectionToken<Pick<Options, "agent" | "registry" | "userAgent">>("registry-options");

/** The archive of a version, which is checked and only in memory. Rejects when it is too large. */
export const fetchArchiveInjectionToken =
  getServiceInjectionToken<(name: string, version: string) => Promise<Uint8Array>>("fetch-archive");

/** What a library of npm reads, as a stream of Node.js. Its own streams keep a listener for each piece. */
export const toNodeStream = (stream: NodeJS.ReadableStream): Readable => {
  const pieces = new PassThrough();
  stream.on("error", (error: Error) => pieces.destroy(error));

  return stream.pipe(pieces);
};
