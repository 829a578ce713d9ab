/*
 * Describes the support chat's page to the part of main that serves such pages. The host and the
 * further sources come from build settings, and the build environment decides which key goes into
 * the address of the vendor's script.
 */
import { ostrelBuildEnvironmentInjectionToken } from "#core/application/contracts.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { strangersPageInjectionToken } from "#shell/strangers-frames/contracts.ts";
import { strangersFramesMainFeature } from "#shell/strangers-frames/main/feature.ts";

/** The key by which the vendor knows whose chat it is. */
export const getZendeskKey = (buildEnvironment: string): string =>
  buildEnvironment === "production"
    ? "6f1e2d3c-9a8b-4c7d-b5e4-0f3a2b1c9d8e"
    : "a3b8c1d6-2e7f-4a9b-8c0d-5e6f7a8b9c0d";

/**
 * An empty host gives an empty address rather than a path without a host. A host `H` gives
 * `H/ekr/snippet.js?key=` and the key, which is the same for all environments other than
 * production.
 */
export const getZendeskSnippetSrc = (host: string, buildEnvironment: string): string =>
  host && `${host}/ekr/snippet.js?key=${getZendeskKey(buildEnvironment)}`;

export const supportChatPageInjectable = getInjectable({
  id: "support-chat-page",
  injectionToken: strangersPageInjectionToken,
  instantiate: (di) => {
    const host = di.inject(buildSettingInjectionToken, "OSTREL_SUPPORT_CHAT_HOST");

    // Host and sources are joined by a space. Trimming removes it when one of them is empty, and
    // leaves an empty string when both are.
    return {
      name: "support-chat",
      bundle: "support-chat-frame.js",
      scriptAddress: getZendeskSnippetSrc(host, di.inject(ostrelBuildEnvironmentInjectionToken)),
      sources:
        `${host} ${di.inject(buildSettingInjectionToken, "OSTREL_SUPPORT_CHAT_SOURCES")}`.trim(),
    };
  },
});

/** Serves the page that the support chat is drawn in. */
export const supportMainFeature = getFeature({
  id: "support-main",
  register: (di) => di.register(supportChatPageInjectable),
  dependencies: [applicationFeature, environmentVariablesMainFeature, strangersFramesMainFeature],
});
