import { type QuarnAgentTemplateOptions, quoteForYaml } from "./contracts.ts";

export const placeholders: Readonly<Record<string, keyof QuarnAgentTemplateOptions>> = {
  QUARN_SERVER: "quarnUrl",
  QUARN_TOKEN: "quarnToken",
  OSTREL_PLATFORM_K8S_CLUSTER_ID: "clusterId",
  OSTREL_PLATFORM_SPACE_NAME: "spaceName",
  AUTO_UPDATE_URL: "autoUpdateUrl",
};

const placeholder = new RegExp(`\\$(${Object.keys(placeholders).join("|")})`, "g");

/** Fills in the agent's manifest. What a value holds stays as it is, even where it looks like a placeholder. */
export const renderQuarnAgentTemplate = (
  template: string,
  options: QuarnAgentTemplateOptions,
): string =>
  template.replace(placeholder, (_, name: string) =>
    quoteForYaml(options[placeholders[name] as keyof QuarnAgentTemplateOptions]),
  );
