/*
 * Bundles the assistants' skills into features that can be taken on separately: reading clusters,
 * running approved commands, fetching pages, searching the internet and showing custom resources.
 * Each feature registers the injectables of one module and lists the features that it builds on.
 * The reading of web pages is a feature of its own, which the fetching and the searching share.
 */
import { aiChatFeature } from "#assistant/chat/page/feature.ts";
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterKubectlFeature } from "#kube/kubectl/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { loginShellPageFeature } from "#settings/login-shell/page/feature.ts";
import { cliFeatureForRenderer } from "#storage/child-processes/page/feature.ts";
import * as customResourcesSkill from "./custom-resources-skill.ts";
import * as fetchSkill from "./fetch-skill.ts";
import * as internetSearchSkill from "./internet-search-skill.ts";
import * as kubectlSkill from "./kubectl-skill.ts";
import * as terminalSkill from "./terminal-skill.tsx";
import * as webPages from "./web-pages.ts";

/** Lets assistants look into clusters. */
export const kubernetesAiFeature = getFeature({
  id: "kubernetes-ai",
  // What gets registered comes from the module's exports, so an injectable that isn't exported
  // there stays out.
  register: (di) => registerInjectablesFromModules(di, [kubectlSkill]),
  dependencies: [
    aiChatFeature,
    aiEngineFeature,
    clusterKubectlFeature,
    cliFeatureForRenderer,
    utilityFeature,
  ],
});

/** Lets assistants run commands that the user approves. */
export const aiTerminalSkillFeature = getFeature({
  id: "ai-terminal-skill",
  // Beyond what the kubectl skill depends on, this one needs the settings of the login shell and
  // the timers.
  register: (di) => registerInjectablesFromModules(di, [terminalSkill]),
  dependencies: [
    aiChatFeature,
    aiEngineFeature,
    clusterKubectlFeature,
    cliFeatureForRenderer,
    loginShellPageFeature,
    timersFeature,
    utilityFeature,
  ],
});

/**
 * Not exported: it comes in through the two features below that depend on it.
 */
const webPagesFeature = getFeature({
  id: "ai-web-pages",
  register: (di) => registerInjectablesFromModules(di, [webPages]),
  dependencies: [fetchWindowFeature],
});

export const aiFetchSkillFeature = getFeature({
  id: "ai-fetch-skill",
  // The skill injects the reader of web pages, which is why webPagesFeature has to be among the
  // dependencies.
  register: (di) => registerInjectablesFromModules(di, [fetchSkill]),
  dependencies: [aiEngineFeature, utilityFeature, webPagesFeature],
});

/**
 * Independent of the fetch skill, though the directive of this one asks the model to fetch further
 * links. With this feature alone, the model can search but has no skill from here to open a
 * result.
 */
export const aiInternetSearchSkillFeature = getFeature({
  id: "ai-internet-search-skill",
  register: (di) => registerInjectablesFromModules(di, [internetSearchSkill]),
  dependencies: [aiEngineFeature, utilityFeature, webPagesFeature],
});

/** Lets assistants show the user what there is of a custom resource. */
export const aiCustomResourcesSkillFeature = getFeature({
  id: "ai-custom-resources-skill",
  // The skill selects namespaces in the tab that it opens, hence the features for namespaces and
  // for the tabs of resources.
  register: (di) => registerInjectablesFromModules(di, [customResourcesSkill]),
  dependencies: [selectingNamespacesFeature, aiEngineFeature, kubernetesResourcesFeature],
});
