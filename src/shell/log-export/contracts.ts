import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { getMessageChannelToMain } from "#core/messaging/contracts.ts";

/** Lets the user save their logs for support. Sent by windows. */
export const logsExportChannel = getMessageChannelToMain("logs-export");

/** Adds a file to the logs that users hand to support. It must hold no secret. */
export type LogExportContributor = {
  readonly id: string;
  /** Gives nothing when there is nothing to tell. */
  readonly getContent: () => Promise<
    { readonly filename: string; readonly content: string } | undefined
  >;
};

export const logExportContributorInjectionToken = getInjectionToken2<() => LogExportContributor>({
  id: "log-export-contributor",
  cardinality: "zero-or-many",
})();
