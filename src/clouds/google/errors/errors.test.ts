/*
 * Runs a table of errors through explainGkeError and compares the whole explanation. The rows
 * cover the shapes in which failures arrive, and the cases where two signs compete, so a change in
 * the order of checks shows up here.
 */
import { expect, it } from "vitest";
import { explainGkeError } from "./contracts.ts";

/**
 * With 4 levels the wrapped value is the fifth in the chain and still read. With 5 it is the sixth
 * and out of reach, which the two rows with invalid_grant pin down.
 */
const wrap = (error: unknown, levels: number): unknown =>
  levels === 0 ? error : new Error("Failed", { cause: wrap(error, levels - 1) });

/**
 * Carries both a 403 and SERVICE_DISABLED, to show that the reason outweighs the status.
 */
const disabled = (activationUrl: string) => ({
  message: "403",
  response: {
    data: {
      error: {
        code: 403,
        status: "PERMISSION_DENIED",
        message: "Kubernetes Engine API has not been used",
        details: [
          {
            reason: "SERVICE_DISABLED",
            metadata: { serviceTitle: "Kubernetes Engine API", activationUrl },
          },
        ],
      },
    },
  },
});

const console = "https://console.developers.google.com/apis/api/container";
const notEnabled = "Kubernetes Engine API is not enabled for this project";

it.each([
  [new Error("connect ECONNREFUSED 1.2.3.4"), "network", "Could not reach Google (ECONNREFUSED)"],
  [new Error("listen EADDRINUSE :::80"), "loopback-server", "listen EADDRINUSE :::80"],
  [disabled(console), "api-disabled", notEnabled, console],
  [disabled("https://google.com.evil.example"), "api-disabled", notEnabled],
  [disabled("http://console.google.com"), "api-disabled", notEnabled],
  [
    { message: '{"error": {"code": 403, "message": "Not yours"}}' },
    "permission-denied",
    "Not yours",
  ],
  [{ code: 7, reason: "SOME_REASON", message: "No" }, "permission-denied", "No"],
  [
    wrap({ response: { data: { error: "invalid_grant" } } }, 4),
    "invalid-grant",
    "Sign in to Google again",
  ],
  [wrap("invalid_grant", 5), "unknown", expect.stringContaining("invalid_grant")],
  [
    { message: "x", response: { data: { error: "invalid_client" } } },
    "token-exchange",
    expect.anything(),
  ],
  [new Error("GKE OAuth flow timed out after 5 minutes"), "timeout", expect.anything()],
  [
    Object.assign(new Error("GKE OAuth flow timed out after 5 minutes"), { code: "ETIMEDOUT" }),
    "network",
    "Could not reach Google (ETIMEDOUT)",
  ],
  [undefined, "unknown", ""],
])("explains %j", (error, category, message, activationUrl?: string) => {
  // toEqual fails on an unexpected address, so rows without a fourth value also prove that a
  // foreign or unencrypted link was dropped.
  expect(explainGkeError(error)).toEqual({
    category,
    message,
    ...(activationUrl && { activationUrl }),
  });
});
