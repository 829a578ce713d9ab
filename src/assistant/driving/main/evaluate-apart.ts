import type { Protocol } from "devtools-protocol";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";

/**
 * Runs a script beside those of the page: it shares the page's document, but none of its objects. So it reaches
 * neither our connection nor anything that the application has in its globals.
 */
export const evaluateApart = async (
  window: DesktopWindow,
  params: Protocol.Runtime.EvaluateRequest,
): Promise<Protocol.Runtime.EvaluateResponse> => {
  const { frameTree } = await window.command("Page.getFrameTree");
  const { executionContextId } = await window.command("Page.createIsolatedWorld", {
    frameId: frameTree.frame.id,
    worldName: "ostrel-ai-tool-driving",
  });
  const { contextId: _, uniqueContextId: __, ...others } = params;

  return window.command("Runtime.evaluate", { ...others, contextId: executionContextId });
};
