/*
 * Starts real servers on the loopback address to see which port each one gets.
 */
import { expect, it, onTestFinished } from "vitest";
import { createSessionCookie, startPageServer } from "./page-server.ts";
import { createServerKey, makeCertificates } from "./server-key.ts";

const start = async (port: number) => {
  const server = await startPageServer({
    certificates: await makeCertificates(createServerKey()),
    port,
    cookie: createSessionCookie(),
    folder: "static",
    contentSecurityPolicy: "",
    requests: {},
    upgrades: {},
  });
  onTestFinished(server.close);

  return { ...server, port: Number(new URL(server.origin).port) };
};

it("serves pages where it did before, unless somebody else is there now", async () => {
  const { port, close } = await start(0);
  // The first server still holds the port, so listening there fails and the second falls back to
  // port 0, which lets the system choose a free one.
  expect((await start(port)).port).not.toBe(port);

  close();
  expect((await start(port)).port).toBe(port);
});
