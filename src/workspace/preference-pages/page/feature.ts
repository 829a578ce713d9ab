/*
 * Divides the preference pages into features that can be registered one by one. Each registers a
 * single module of this folder and depends on the features behind the settings which that module
 * reads and writes. The modules are passed as namespaces, so an injectable has to be exported from
 * its module to be registered. The cluster colours have a feature of their own although their
 * block stands on the App page.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { httpsProxyUserPreferencesFeature } from "#settings/proxies/feature.ts";
import { telemetryRendererFeature } from "#settings/telemetry/page/feature.ts";
import { themeRendererFeature } from "#settings/themes/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { switchFeature } from "#ui/components/controls/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as app from "./app.tsx";
import * as clusterColors from "./cluster-colors.tsx";
import * as editor from "./editor.tsx";
import * as proxy from "./proxy.tsx";
import * as telemetry from "./telemetry.tsx";

/**
 * What the blocks are drawn with. Each feature below spreads this list into its dependencies, so
 * that it works without relying on another one having registered the controls.
 */
const elements = [switchFeature, elementComponentFeature, selectFeature];

export const applicationPreferencesFeature = getFeature({
  id: "application-preferences",
  register: (di) => registerInjectablesFromModules(di, [app]),
  dependencies: [...elements, themeRendererFeature, userPreferencesFeature],
});

export const proxyPreferencesFeature = getFeature({
  id: "proxy-preferences",
  register: (di) => registerInjectablesFromModules(di, [proxy]),
  dependencies: [...elements, httpsProxyUserPreferencesFeature, userPreferencesFeature],
});

export const editorPreferencesFeature = getFeature({
  id: "editor-preferences",
  register: (di) => registerInjectablesFromModules(di, [editor]),
  dependencies: [...elements, userPreferencesFeature],
});

export const telemetryPreferencesFeature = getFeature({
  id: "telemetry-preferences-feature",
  register: (di) => registerInjectablesFromModules(di, [telemetry]),
  dependencies: [...elements, telemetryRendererFeature],
});

/** Lets users tell clusters apart by their colours. */
export const userPreferencesRendererFeature = getFeature({
  id: "user-preferences-renderer-feature",
  register: (di) => registerInjectablesFromModules(di, [clusterColors]),
  dependencies: [...elements, userPreferencesFeature],
});
