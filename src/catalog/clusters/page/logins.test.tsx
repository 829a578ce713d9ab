/*
 * Checks that findLoginRequest picks the login message out of a list in which connection failures
 * hold an address too.
 */
import { expect, it } from "vitest";
import { findLoginRequest } from "./logins.tsx";

const code =
  "To sign in, use a web browser to open the page https://microsoft.com/devicelogin and enter the code ABC123 to authenticate.";
/**
 * Has an address but no word about logging in, so the second pattern has to reject it.
 */
const refusal = 'Get "https://10.0.0.1:6443/version": dial tcp: connection refused';

it("tells a login apart from other trouble with an address", () => {
  const updates = [refusal, code, refusal].map((message) => ({ level: "error" as const, message }));

  expect(findLoginRequest(updates)).toBe(code);
  expect(findLoginRequest(updates.slice(2))).toBeUndefined();
});
