import type { LanguageModelV3Middleware, ProviderV3 } from "@ai-sdk/provider";

/**
 * Has a provider of OpenAI's models keep nothing of what was read of a cluster, and take the parameters of skills as they
 * are described. Strictly, it would require all that may be left out.
 */
const languageModelMiddleware: LanguageModelV3Middleware = {
  specificationVersion: "v3",
  transformParams: async ({ params: { tools, ...params } }) => ({
    ...params,
    providerOptions: { ...params.providerOptions, openai: { store: false } },
    ...(tools && {
      tools: tools.map((tool) => (tool.type === "function" ? { ...tool, strict: false } : tool)),
    }),
  }),
};

export const withPrivateRequests = async (provider: ProviderV3) => {
  const { wrapProvider } = await import("ai");

  return wrapProvider({ provider, languageModelMiddleware });
};
