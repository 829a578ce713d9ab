import type { DevTools } from "../browser/devtools.ts";

/** The path of the file that a page shows when it is asked for the event of this name. */
export const pathOfShownFile = async (
  page: DevTools,
  frameId: string,
  eventName: string,
): Promise<string> => {
  const { executionContextId } = await page.send("Page.createIsolatedWorld", { frameId });
  const name = JSON.stringify(eventName);

  const { result } = await page.send("Runtime.evaluate", {
    contextId: executionContextId,
    expression: `{
      let file;
      addEventListener(${name}, ({ dataTransfer }) => { file = dataTransfer.files[0]; }, { once: true });
      dispatchEvent(new Event(${name} + "-wanted"));
      file;
    }`,
  });

  if (!result.objectId) {
    throw new Error("The page showed no file");
  }

  const { path } = await page.send("DOM.getFileInfo", { objectId: result.objectId });
  await page.send("Runtime.releaseObject", { objectId: result.objectId });

  return path;
};
