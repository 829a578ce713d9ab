/*
 * Settles the agent, user agent and address for asking the registry, and wraps npm-registry-fetch
 * so that requests share them, a timeout and a limit.
 */
import { limitAsync } from "es-toolkit";
import type { Options } from "npm-registry-fetch";
import { make, provide } from "#core/container/injectable.ts";
import {
  appUserAgentInjectionToken,
  buildSettingInjectionToken,
} from "#core/platform/contracts.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import { registryOptionsInjectionToken } from "./contracts.ts";

export const registryOptionsInjectable = provide(registryOptionsInjectionToken, (di) => {
  // When this is empty, the spread below adds no `registry` key at all.
  const registry = di.inject(buildSettingInjectionToken, "OSTREL_NPM_REGISTRY");

  return {
    agent: di.inject(configuredProxyAgentInjectionToken) as never,
    userAgent: di.inject(appUserAgentInjectionToken),
    // The library brings the usual one.
    ...(registry && { registry }),
  };
});

/** Asks for a path of the registry, together with no more than five others. */
export const requestFromRegistryInjectable = make("request-from-registry", (di) => {
  const options = di.inject(registryOptionsInjectionToken);

  // The limit belongs to the returned function: callers share the six places only by sharing it. A
  // place is free again once the response is there, before its body is read.
  return limitAsync(
    async (
      path: string,
      further: Pick<Options, "headers" | "integrity"> & { readonly signal?: AbortSignal } = {},
    ) => {
      const { default: fetch } = await import("npm-registry-fetch");

      // `further` comes last, so it adds to the shared options without changing them for others.
      return fetch(path, { ...options, timeout: 30_000, ...further });
    },
    6,
  );
});
