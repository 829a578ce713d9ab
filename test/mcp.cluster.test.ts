/*
 * Connects real MCP clients to the running application and checks what they may do, first with the
 * server merely on and then with driving allowed too. The configuration is read from the
 * application's own dialog, and each client starts the command given there as a process that talks
 * over standard input and output. Calls come back as plain text, with refusals marked by a prefix,
 * so one pattern can check both that and why something failed. Meanwhile the page plays the user,
 * whose input has to win over the tools.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { Client } from "@modelcontextprotocol/sdk/client/index.js";
import { StdioClientTransport } from "@modelcontextprotocol/sdk/client/stdio.js";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

type Configuration = {
  readonly command: string;
  readonly args: string[];
  readonly env: Record<string, string>;
};

/**
 * Runs the command without speaking MCP, for cases where it should give up by itself. The exit
 * event and the error output are awaited together, since reading the output only after the exit
 * could lose the event or block a full pipe. The event brings the code and the signal, hence the
 * nested pattern.
 */
const runClient = async ({ command, args, env }: Configuration) => {
  const program = spawn(command, args, { env: { ...process.env, ...env } });
  const [[code], errors] = await Promise.all([once(program, "exit"), text(program.stderr)]);

  return { code, errors };
};

const connect = async (name: string, configuration: Configuration) => {
  const client = new Client({ name, version: "1" });
  const transport = new StdioClientTransport({ ...configuration, stderr: "pipe" });
  // Reading starts before the connection, so nothing is lost. The promise settles only when the
  // process closes its error output, so it may be awaited only after the end of the connection.
  const errors = text(transport.stderr as never);
  await client.connect(transport);
  onTestFinished(() => client.close());

  return {
    errors,
    list: async () => (await client.listTools()).tools.map((tool) => tool.name),
    // A refusal by the tool is returned as "failed: ..." and does not throw. The promise rejects
    // when the call itself breaks off, such as by a closed connection.
    call: async (tool: string, input: object = {}) => {
      const result = await client.callTool({ name: tool, arguments: { ...input } });
      const [item] = result.content as [{ readonly text: string }];

      return result.isError ? `failed: ${item.text}` : item.text;
    },
  };
};

const toggle = (page: Page, name: string) => page.getByRole("switch", { name }).click();

const openExternalTools = async (page: Page) => {
  await page.getByRole("tab", { name: "Welcome" }).waitFor();
  await page.keyboard.press("Control+,");
  await page.getByRole("button", { name: "External Tools" }).click();
};

/** Turns the server on, and takes what the user is to give to his client. */
const turnOn = async (page: Page): Promise<Configuration> => {
  await openExternalTools(page);
  await toggle(page, "Enable Ostrel MCP Server");
  await page.getByRole("button", { name: "Configure your MCP client" }).click();

  // The dialog shows the whole configuration as JSON; only the part for this server is kept, with
  // its command, arguments and environment.
  return JSON.parse(await page.getByText('"mcpServers"').innerText()).mcpServers["ostrel-desktop"];
};

it("opens to MCP clients what the user allows, and no more", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: { name: "login" },
    stringData: { password: "hunter2" },
  });
  const application = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  // The test closes the application itself near its end, and the hook must not do so again. The
  // flag is cleared before the wait, so a second call returns at once even while the first is
  // still closing.
  let isOpen = true;
  const close = async () => {
    if (isOpen) {
      isOpen = false;
      await application.close();
    }
  };
  onTestFinished(close);
  const { page } = application;

  const configuration = await turnOn(page);
  // Turned off after the configuration was taken, so a client that still has it must be turned
  // away. The same configuration works once the switch is on again.
  await toggle(page, "Enable Ostrel MCP Server");
  await expect
    .poll(() => runClient(configuration))
    .toMatchObject({ code: 1, errors: expect.stringContaining('Unknown command "mcp-server"') });
  await toggle(page, "Enable Ostrel MCP Server");

  const anna = await connect("Anna", configuration);
  expect(await anna.list()).toEqual(expect.arrayContaining(["ping", "kubectl", "open-logs"]));
  expect(await anna.list()).not.toContain("click");

  const [{ id: clusterId }] = JSON.parse(await anna.call("list-clusters"));
  const kubectl = (...command: readonly string[]) => anna.call("kubectl", { clusterId, command });
  const inNamespace = ["-n", cluster.namespace];
  // The name of a secret may be listed, but output that would contain its values is refused, and
  // so is deleting.
  expect(await kubectl("get", "secrets", ...inNamespace)).toContain("login");
  expect(await kubectl("get", "secret/login", "-oYAML", ...inNamespace)).toMatch(
    /^failed: The val/,
  );
  expect(await kubectl("delete", "secret", "login", ...inNamespace)).toMatch(
    /^failed: Command "del/,
  );
  expect(await kubectl("get", "pods", "$(id)")).toMatch(/^failed: Shell operators/);

  // The second looks like "echo" with another text.
  for (const command of ["id\n", "echo \u202eslwo"]) {
    // A line break would run the command at once. The other text holds a character that turns the
    // direction of writing: "slwo" after it is displayed as "owls", so the user would read
    // something other than what runs.
    expect(await anna.call("send-terminal-command", { clusterId, command })).toMatch(
      /^failed: The command must be a single line/,
    );
  }

  await toggle(page, "Let AI tools see and drive Ostrel");
  // The client stays connected, so its list of tools has to follow the switch without a new
  // connection.
  await expect.poll(anna.list).toContain("click");

  // Who types on answers no question that a tool has opened over his text.
  const secret = { kind: "Secret", apiVersion: "v1", name: "login", namespace: cluster.namespace };
  await anna.call("show-resource-details", { clusterId, ...secret });
  await anna.call("wait-for", { selector: "[aria-label=Delete]" });
  await anna.call("click", { selector: "[aria-label=Delete]", fast: true });
  const question = page.getByText("Are you sure you would like to remove");
  await question.waitFor();
  // The tool hands back control here, with its question still open. Space and Enter come right
  // after it, as from someone in the middle of typing, and must not press the button that removes
  // the secret.
  await anna.call("conclude-driving");
  await page.keyboard.press("Space");
  await page.keyboard.press("Enter");
  expect(await question.isVisible()).toBe(true);
  await page.keyboard.press("Escape");

  await openExternalTools(page);
  await toggle(page, "Let AI tools see and drive Ostrel");
  await expect.poll(anna.list).not.toContain("click");

  await anna.call("show-resource-tab", { clusterId, resourceType: "secrets" });
  // Other tests may have one of the name.
  await page.getByRole("cell", { name: "login", exact: true }).first().waitFor();

  // The user types on where he is. What a tool has put into a terminal waits until he goes there.
  const search = page.getByPlaceholder("Search to filter").first();
  // The search is typed in pieces between the calls of the tool: "lo", one "g" after each of the
  // two commands, then "ing". Only if the focus never leaves the field does it read "logging" at
  // the end.
  await search.pressSequentially("lo");

  for (const command of ["echo one", "; echo two"]) {
    await anna.call("send-terminal-command", { clusterId, command });
    // The command has to be visible in its terminal before the next letter is typed, so that a
    // focus taken by the terminal would show.
    await page.locator(".xterm-rows").getByText(command).waitFor();
    await page.keyboard.type("g");
  }

  // The second would have become a part of the first.
  expect(await page.getByRole("tab", { name: /^Terminal/ }).count()).toBe(2);

  await anna.call("create-resource", { clusterId, yaml: "kind: ConfigMap" });
  // With 400 ms between the letters the typing lasts beyond the call, and the editor must not take
  // a short gap for a pause.
  await page.keyboard.type("ing", { delay: 400 });
  await page.keyboard.press("Enter");
  expect(await search.inputValue()).toBe("logging");

  // An editor would take the focus, and so it waits until he pauses.
  const editor = page.getByRole("tab", { name: "Create resource" });
  expect(await editor.count()).toBe(0);
  await editor.waitFor();

  await openExternalTools(page);
  await toggle(page, "Let AI tools see and drive Ostrel");
  const lost = anna.call("wait-for", { text: "never", seconds: 60 });
  // The call is to reject later, when the application closes. Without a handler until then, the
  // rejection would count as unhandled and fail the run.
  lost.catch(() => {});
  // Closing must meet a call that is under way, so this waits until the application shows it.
  await page.getByText("Anna is driving Ostrel over MCP").waitFor();
  await close();
  await expect(lost).rejects.toThrow("Connection closed");
  expect(await anna.errors).toBe("Ostrel does not answer. Is it running?\n");
  expect(await runClient(configuration)).toEqual({
    code: 1,
    errors: "Ostrel does not answer. Is it running?\n",
  });
});

it("lets tools drive as the user does, until he takes over", async () => {
  const folder = await mkdtemp(join(tmpdir(), "ostrel-pictures-"));
  onTestFinished(() => rm(folder, { recursive: true }));
  const { page, close } = await openApplication();
  onTestFinished(close);

  const configuration = await turnOn(page);
  await toggle(page, "Let AI tools see and drive Ostrel");
  // Both clients use the same configuration and differ only by name, which is how the application
  // tells them apart.
  const [anna, ben] = [await connect("Anna", configuration), await connect("Ben", configuration)];
  await expect.poll(anna.list).toContain("click");

  // A click would let fall what he drags.
  let isClicked = false;
  await page.mouse.move(600, 400);
  await page.mouse.down();
  // Not awaited, because it must not finish as long as the mouse button is down.
  const clicking = anna.call("click", { text: "External Tools", fast: true });
  void clicking.then(() => {
    isClicked = true;
  });

  // Ten moves at 200 ms each keep the drag going for about two seconds, time enough for a click
  // that did not wait.
  for (let step = 1; step <= 10; step += 1) {
    await page.mouse.move(600 + step, 400);
    await setTimeout(200);
  }

  expect(isClicked).toBe(false);
  await page.mouse.up();
  expect(await clicking).toContain("clicked");

  // What a tool gives is data, and where it is looked for there is nothing of ours.
  await page.evaluate(() => Object.assign(globalThis, { reached: 0 }));
  const script = "globalThis.reached = 1";
  // Each search tries to end the text it might be put into and to run the script after it: a
  // string in double quotes, a template literal, a selector within a call, and a line ended by
  // U+2028. As the counter starts at 0, any that got through would set it to 1.
  for (const search of [
    { text: `"}); ${script}; ({"` },
    { text: `\`\${${script}}\`` },
    { selector: `a"), (${script}), ("` },
    { selector: "a", text: `\u2028${script}` },
  ]) {
    expect(await anna.call("click", search)).toMatch(/^failed: /);
  }
  expect(await page.evaluate("reached")).toBe(0);

  // What he decides alone: neither the mouse nor the keyboard of a tool gets there.
  const drivingSwitch = page.getByRole("switch", { name: "Let AI tools see and drive Ostrel" });
  const mcpSwitch = page.getByRole("switch", { name: "Enable Ostrel MCP Server" });
  const refusal = /^failed: Only the user can decide/;

  // Finding the element by its label, by its text or by a selector must make no difference to the
  // refusal.
  for (const search of [
    { text: "Enable Ostrel MCP Server" },
    { text: "External terminal command" },
    { selector: "input[placeholder^=kitty]" },
  ]) {
    expect(await anna.call("click", { ...search, fast: true })).toMatch(refusal);
  }

  // The AI tool, whose command is run, can be chosen in a menu and in a dialog as well.
  await anna.call("click", { selector: "[aria-label='AI tools']", fast: true });
  expect(await anna.call("click", { text: "Custom", selector: "li", fast: true })).toMatch(refusal);
  await anna.call("click", { text: "Create extension", fast: true });
  await page.getByRole("dialog").getByText("Custom").waitFor();
  const inDialog = { text: "Custom", selector: "[role=dialog] *", fast: true };
  expect(await anna.call("click", inDialog)).toMatch(refusal);
  await anna.call("press-key", { key: "Escape" });
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // It can close the application's menu, and no more.
  const applicationMenu = page.locator("desktop-modal");
  await anna.call("click", { selector: "[aria-label=Menu]", fast: true });
  await applicationMenu.waitFor({ state: "attached" });
  // Moving within the menu is refused while Escape is let through. The answer "null" is what a key
  // press gives when it has worked.
  expect(await anna.call("press-key", { key: "ArrowDown" })).toMatch(/^failed: A menu/);
  expect(await anna.call("press-key", { key: "Escape" })).toBe("null");
  await applicationMenu.waitFor({ state: "detached" });

  const ownPage = page.getByRole("button", { name: "Telemetry" });
  await ownPage.focus();
  // Tab would move the focus on through the settings, towards what the user decides alone. The
  // refusal has to come before the key is pressed, so the focus must still be on the same button.
  expect(await anna.call("press-key", { key: "Tab" })).toMatch(refusal);
  expect(await ownPage.evaluate((button) => button === document.activeElement)).toBe(true);
  await mcpSwitch.focus();
  // Space on the focused switch would do the same as a click. The two checks below make sure that
  // neither switch has moved.
  expect(await anna.call("press-key", { key: "Space" })).toMatch(refusal);
  expect(await anna.call("type-text", { text: "x" })).toMatch(refusal);
  expect(await drivingSwitch.isChecked()).toBe(true);
  expect(await mcpSwitch.isChecked()).toBe(true);

  const taken = join(folder, "taken.png");
  // A path that is already taken must be refused with its content left alone, while a new name in
  // the same folder works.
  await writeFile(taken, "mine");
  expect(await anna.call("screenshot", { path: taken })).toMatch(/^failed: /);
  expect(await readFile(taken, "utf8")).toBe("mine");
  expect(await anna.call("screenshot", { path: join(folder, "new.png") })).toContain("new.png");

  // From the same button where Tab was refused, the shortcut of the palette is allowed, and so is
  // typing into the field it opens.
  await ownPage.focus();
  await anna.call("press-key", { key: "Control+Shift+P" });
  const commands = page.getByRole("dialog", { name: "Command palette" }).getByRole("combobox");
  await commands.waitFor();
  expect(await anna.call("type-text", { text: "terminal" })).toBe("null");
  expect(await commands.inputValue()).toBe("terminal");

  // He may have a password there.
  for (const key of ["Control+A", "Control+X", "Control+V"]) {
    // Control+A is let through and selects the whole text, so a cut would empty the field. Cutting
    // and pasting are refused, and the field has to keep "terminal".
    const answer = await anna.call("press-key", { key });
    expect(answer).toMatch(key === "Control+A" ? /^null$/ : /^failed: Only the user copies/);
  }

  expect(await commands.inputValue()).toBe("terminal");
  await anna.call("press-key", { key: "Escape" });

  const waiting = ben.call("click", { text: "Welcome" });
  // Anna still has her turn, so Ben's click is queued. Only when that shows is it certain that the
  // user's click stops both the one who drives and the one who waits.
  await page.getByText("1 waiting").waitFor();
  const driving = anna.call("wait-for", { text: "never" });
  await page.getByText("External terminal command").click();
  expect(await driving).toMatch(/^failed: The user stopped you/);
  expect(await waiting).toMatch(/^failed: The user stopped you/);
  // The stop outlasts the call that was interrupted: new calls are refused too, even those that
  // only read.
  expect(await anna.call("read-screen")).toMatch(/^failed: The user stopped you/);

  // Off and on again is how the user lets the tools back in.
  await drivingSwitch.click();
  await drivingSwitch.click();
  await expect.poll(() => ben.call("read-screen")).toContain("External Tools");

  // A key stops a tool that thinks, too, and by a new connection it doesn't come back.
  await page.keyboard.press("ArrowDown");
  await page.getByText("is driving Ostrel").waitFor({ state: "detached" });
  // A new process and connection under the same name is still the one that was stopped.
  const benAgain = await connect("Ben", configuration);
  expect(await benAgain.call("read-screen")).toMatch(/^failed: The user stopped you/);
});
