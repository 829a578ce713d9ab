/*
 * Checks that links with a scheme other than http or https are refused, with the exact error.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { openLinkInBrowserInjectionToken } from "../contracts.ts";
import { electronMainFeature } from "./feature.ts";

it.each(["mailto:anna@example.com", "file:///etc/passwd", "ostrel://app/open"])(
  "refuses to open %s",
  async (url) => {
    // The operation is marked as causing side effects, hence the permission below. The protocol
    // check throws before a link is opened.
    const di = createContainer("main");
    di.permitSideEffects();
    registerFeature(di, electronMainFeature);
    const openLink = di.inject(openLinkInBrowserInjectionToken);

    await expect(openLink(url)).rejects.toThrow(
      new TypeError(`${url} is not an http(s) URL (lacks protocol http:, https:)`),
    );
  },
);
