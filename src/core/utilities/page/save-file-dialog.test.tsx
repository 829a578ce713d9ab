/*
 * Catches the click that starts a download and reads the offered content back from the link, so
 * the browser saves nothing.
 */
import { expect, it } from "vitest";
import { addWindowEventListener } from "./event-listeners.ts";
import { saveFileDialog } from "./save-file-dialog.ts";

it("offers the parts of a file as one download", async () => {
  const { promise: offered, resolve } = Promise.withResolvers<readonly [string, Response]>();

  const stop = addWindowEventListener("click", async (event) => {
    event.preventDefault();
    const link = event.target as HTMLAnchorElement;
    // The fetch has to begin within the click, for saveFileDialog revokes the address right after
    // it.
    resolve([link.download, await fetch(link.href)]);
  });

  saveFileDialog("pods.yaml", ["kind: ", "PodList"], "text/yaml");
  stop();

  const [fileName, content] = await offered;

  expect(fileName).toBe("pods.yaml");
  expect(content.headers.get("content-type")).toBe("text/yaml");
  expect(await content.text()).toBe("kind: PodList");
  expect(document.querySelector("a")).toBeNull();
});
