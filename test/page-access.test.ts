/*
 * Checks who can reach the main process of a running desktop, and what a page may do with it. One
 * desktop and one window are started for the whole suite; the tests then call its server from
 * outside over HTTPS, or have `runInPage` execute a script inside the window. Frames and inputs
 * that a test appends stay in that window for the tests after it. Frames report back by
 * `postMessage`, and links that are opened outside gather in `desktop.links`.
 */
import { writeFile } from "node:fs/promises";
import { createServer, type RequestListener } from "node:http";
import { request } from "node:https";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { afterAll, beforeAll, describe, expect, it, onTestFinished } from "vitest";
import { connectionPath, pageKeyEvent } from "#desktop/connection/addresses.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { runInPage, startTestDesktop, type TestDesktop } from "./start-test-desktop.ts";

describe("a page's access to the main process", () => {
  let desktop: TestDesktop;
  let window: DesktopWindow;
  let origin: string;

  beforeAll(async () => {
    desktop = await startTestDesktop();
    // One request that is answered and one that throws, so that the page can be seen to get both
    // outcomes.
    desktop.services.onRequest("double", (number) => Number(number) * 2);
    desktop.services.onRequest("fail", () => {
      throw new RangeError("too much");
    });
    window = await desktop.openPage();
    // The page itself tells its origin. `statusFor` takes the host and port from it, and the
    // frames' scripts get it in place of ORIGIN.
    origin = String(await runInPage(window, "return location.origin"));
  });

  afterAll(() => desktop.stop());

  const statusFor = (path: string, headers: Record<string, string>) =>
    new Promise((resolve, reject) => {
      const { host, port } = new URL(origin);
      request({
        host: "127.0.0.1",
        port,
        path,
        // Another name is refused before anybody asks for the cookie.
        headers: { host, ...headers },
        rejectUnauthorized: false,
      })
        .on("response", ({ statusCode }) => resolve(statusCode))
        .on("upgrade", () => resolve(101))
        .on("error", reject)
        .end();
    });

  // The made-up cookie has 43 characters but 86 bytes in UTF-8, so a comparison that mixes up the
  // two lengths would fail in another way than with 401. The third case sends the headers of a
  // WebSocket handshake, not just a plain request to that path.
  it.each([
    ["the page", "/", {}],
    ["the page with a made-up cookie", "/", { cookie: `ostrel-session=${"é".repeat(43)}` }],
    [
      "the connection",
      connectionPath,
      {
        connection: "Upgrade",
        upgrade: "websocket",
        "sec-websocket-version": "13",
        "sec-websocket-key": "AAAAAAAAAAAAAAAAAAAAAA==",
      },
    ],
  ])("is refused to other programs: %s", async (_what, path, headers) => {
    expect(await statusFor(path, headers as Record<string, string>)).toBe(401);
  });

  it("lets the page ask synchronously, and tells it of failures", async () => {
    expect(await runInPage(window, `return main.requestSynchronously("double", 21)`)).toBe(42);
    // Only the name and message are compared, as the error has crossed from one process to another
    // and need not be the same object or class.
    await expect(
      runInPage(window, `return main.requestSynchronously("fail")`),
    ).rejects.toMatchObject({ name: "RangeError", message: "too much" });
  });

  // A script in the page can't put a file from the disk into an input, so this goes through the
  // DevTools protocol: it gets a handle to the first input in the document, then sets the file on
  // it. The input must be there before this is called.
  const pickFile = async (path: string) => {
    const page = await desktop.firstPage();
    const session = await page.context().newCDPSession(page);
    const { result } = await session.send("Runtime.evaluate", {
      expression: `document.querySelector("input")`,
    });
    await session.send("DOM.setFileInputFiles", {
      files: [path],
      objectId: String(result.objectId),
    });
  };

  it("gives the path of a file that the user picked, and none for one made in the page", async () => {
    // The space would come back as %20 if the path were taken from a URL without decoding.
    const path = join(tmpdir(), "picked file.txt");
    await writeFile(path, "content");
    await runInPage(
      window,
      `const input = document.body.appendChild(document.createElement("input"));
       input.type = "file";`,
    );
    await pickFile(path);

    expect(
      await runInPage(window, `return pathOfFile(main, document.querySelector("input").files[0])`),
    ).toBe(path);
    // A file made by a script lies nowhere on the disk, which is told by an empty string and not
    // by an error.
    expect(await runInPage(window, `return pathOfFile(main, new File(["a"], "made"))`)).toBe("");
  });

  describe("from a frame inside the page", () => {
    /** Serves pages of somebody else until the test ends, and gives their port. */
    const serve = async (answer: RequestListener) => {
      const server = createServer((request, response) => {
        response.setHeader("content-type", "text/html");
        answer(request, response);
      });
      // Port 0 lets the system choose a free one, which `address()` can tell only once the server
      // listens.
      await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
      onTestFinished(() => void server.close());

      return (server.address() as AddressInfo).port;
    };

    // What a frame can try: find the key or the connection, or connect by itself.
    const attempt = `
      const found = Object.getOwnPropertyNames(self).filter((name) => /ostrel/i.test(name));
      const socket = new WebSocket("wss://" + new URL("ORIGIN").host + "${connectionPath}");
      socket.onopen = () => parent.postMessage({ found, isConnected: true }, "*");
      socket.onerror = () => parent.postMessage({ found, isConnected: false }, "*");`;

    // The listener is added before the frame, so that a quick answer is not missed.
    // `JSON.stringify` turns the value into a string literal, as it may hold quotes and line
    // breaks of its own.
    const resultInFrame = (attribute: "src" | "srcdoc", value: string) =>
      runInPage(
        window,
        `const answer = new Promise((resolve) => addEventListener("message", ({ data }) => resolve(data), { once: true }));
         const frame = document.createElement("iframe");
         frame.${attribute} = ${JSON.stringify(value)};
         document.body.append(frame);
         return answer;`,
      );

    it("is refused to another origin", async () => {
      const port = await serve((_request, response) =>
        response.end(`<script>${attempt.replace("ORIGIN", origin)}</script>`),
      );

      expect(await resultInFrame("src", `http://127.0.0.1:${port}`)).toEqual({
        found: [],
        isConnected: false,
      });
    });

    // Cookies are not kept apart by port, so a server with the same host name on another port is
    // the case in which a browser might send ours along or let it be replaced.
    it("is neither given to nor taken by another server under our name", async () => {
      const cookies: (string | undefined)[] = [];
      // The frame's page clicks its own download link, which leads to one request for /file. That
      // answer tries to set a cookie of the same name; it is downloaded and not shown, so its
      // script doesn't click again.
      const port = await serve(({ url, headers }, response) => {
        if (url === "/file") {
          cookies.push(headers.cookie);
          response.setHeader("set-cookie", "ostrel-session=other; path=/; secure");
        }

        response.end('<a id="file" download href="/file"></a><script>file.click()</script>');
      });

      await runInPage(
        window,
        `const frame = document.body.appendChild(document.createElement("iframe"));
         frame.src = "http://ostrel.localhost:${port}/";`,
      );

      // One entry that is undefined means that the request did come, and came without a cookie.
      await expect.poll(() => cookies).toEqual([undefined]);
      // Status 200 shows that the page's own cookie still counts after the other server tried to
      // set one.
      expect(await runInPage(window, `return (await fetch("/")).status`)).toBe(200);
    });

    it("is no way to the user's browser unless the user clicks a link there", async () => {
      const port = await serve((_request, response) =>
        response.end(`
          <a id="link" href="https://example.com/" target="_blank" style="position: fixed; inset: 0">Link</a>
          <script>
            open("https://example.com/opened");
            link.click();
            link.dispatchEvent(new MouseEvent("click", { ctrlKey: true }));
            parent.postMessage("tried", "*");
          </script>`),
      );

      // The frame fills the window and the link fills the frame, so the mouse clicks at 20, 20
      // below land on the link.
      await runInPage(
        window,
        `const frame = document.createElement("iframe");
         frame.style = "position: fixed; inset: 0";
         frame.src = "http://127.0.0.1:${port}";
         const tried = new Promise((resolve) => addEventListener("message", resolve, { once: true }));
         document.body.append(frame);
         await tried;`,
      );
      // Nothing tells that a link was not opened, so the test gives it half a second to show up.
      await setTimeout(500);
      expect(desktop.links).toEqual([]);

      const page = await desktop.firstPage();
      // Returns all links that were added since the call, after waiting for late ones. A single
      // entry thus proves that nothing held back earlier came out along with it.
      const openOwnLink = async () => {
        const before = desktop.links.length;
        await page.evaluate(`open("https://example.com/own")`);
        await expect.poll(() => desktop.links.length).toBeGreaterThan(before);
        await setTimeout(500);

        return desktop.links.slice(before);
      };

      // A link of our own page does not bring what the frame tried, or has opened before.
      expect(await openOwnLink()).toEqual(["https://example.com/own"]);
      await page.mouse.click(20, 20);
      // The first entry is the page's own link from before, so `slice(1)` leaves what the click
      // added.
      await expect.poll(() => desktop.links.slice(1)).toEqual(["https://example.com/"]);
      await page.mouse.click(20, 20, { button: "middle" });
      await expect.poll(() => desktop.links).toHaveLength(3);
      expect(await openOwnLink()).toEqual(["https://example.com/own"]);
    });

    // A `srcdoc` frame has the origin of the page around it, so a check of the origin alone would
    // not tell the two apart.
    it("is refused to our own origin", async () => {
      const page = `<script>${attempt.replace("ORIGIN", origin)}</script>`;

      expect(await resultInFrame("srcdoc", page)).toEqual({ found: [], isConnected: false });
    });
  });

  it("is given out once for each document, whatever scripts make of it later", async () => {
    const other = await desktop.openPage();
    // `document.open()` throws away the old content, and the new script listens for the event that
    // carries the key. The title stays "none" unless that event is sent again within half a
    // second. A window of its own keeps this from wrecking the shared one.
    const writeAnew = `
      const listen = "addEventListener('${pageKeyEvent}', () => { document.title = 'key' })";
      document.open();
      document.write("<title>none</title><script>" + listen + "</" + "script>");
      document.close();
      await new Promise((resolve) => setTimeout(resolve, 500));
      return document.title;`;

    expect(await runInPage(other, writeAnew)).toBe("none");
    await other.close();
  });

  // A new, empty frame tells which names each window has, and what remains was added by the page.
  // Names of digits alone are left out, since frames show up on the window as "0", "1" and so on.
  it("leaves nothing on the page's window that an empty one lacks", async () => {
    const added = await runInPage(
      window,
      `const frame = document.body.appendChild(document.createElement("iframe"));
       const usual = new Set(Object.getOwnPropertyNames(frame.contentWindow));
       frame.remove();
       return Object.getOwnPropertyNames(self).filter((name) => !usual.has(name) && !/^\\d+$/.test(name));`,
    );

    expect(added).toEqual([]);
  });
});
