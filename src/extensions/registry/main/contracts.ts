import type { Options } from "npm-registry-fetch";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** The options by which the libraries of npm ask our registry, by the user's proxies. */
export const registryOptionsInjectionToken =
  getServiceInjectionToken<Pick<Options, "agent" | "registry" | "userAgent">>("registry-options");

/** The archive of a version, which is checked and only in memory. Rejects when it is too large. */
export const fetchArchiveInjectionToken =
  getServiceInjectionToken<(name: string, version: string) => Promise<Uint8Array>>("fetch-archive");
