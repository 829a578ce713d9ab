import { getRequestChannel } from "#core/messaging/contracts.ts";

// An AI tool that has built an extension asks the application to publish it. The user does that, in its window.

/** The path on the socket of the command line where AI tools ask for it. */
export const aiToolPublishingPath = "/ai-tools/publish-extension";

export type PublishingOutcome =
  | { readonly outcome: "published"; readonly name: string; readonly version: string }
  | { readonly outcome: "failed"; readonly reason: string }
  /** The user has closed it. */
  | { readonly outcome: "dismissed" };

/** Asks the application window, where whoever lets users publish extensions answers once the user is done. */
export const aiToolPublishingChannel = getRequestChannel<
  {
    /** That of the extension. */
    readonly directory: string;
    /** The name of the tool, as it tells it. */
    readonly aiTool?: string | undefined;
  },
  PublishingOutcome
>("ai-tool-publishing");
