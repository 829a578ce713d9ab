import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";

// An AI tool that has built an extension asks the application to publish it. The user does that, in its window.

/** The path on the socket of the command line where AI tools ask for it. */
export const aiToolPublishingPath = "/ai-tools/publish-extension";

export type PublishingOutcome =
  | { readonly outcome: "published"; readonly name: string; readonly version: string }
  | { readonly outcome: "failed"; readonly reason: string }
  /** The user has closed it. */
  | { readonly outcome: "dismissed" };

/** Asks whoever lets users publish extensions. He reports what becomes of it on the other channel. */
export const aiToolPublishingRequestChannel = getMessageChannel<{
  readonly requestId: string;
  /** That of the extension. */
  readonly directory: string;
  /** The name of the tool, as it tells it. */
  readonly aiTool?: string | undefined;
}>("ai-tool-publishing-request");

export const aiToolPublishingReportChannel = getRequestChannel<
  { readonly requestId: string } & (
    | { readonly status: "opened" }
    | { readonly status: "finished"; readonly outcome: PublishingOutcome }
  )
>("ai-tool-publishing-report");
