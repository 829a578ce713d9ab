/*
 * Sends two prompts through one and the same model and changes the access token in between. The
 * requests end in a substitute for fetch, whose recorded calls show the address and the
 * authorization header of each. The second header has to carry the new token, which it can only do
 * if the token is read for each request and not when the model is created.
 */
import { generateText } from "ai";
import { observable } from "mobx";
import { expect, it, vi } from "vitest";
import {
  ostrelIdAccessTokenInjectionToken,
  ostrelPlatformConfigInjectionToken,
  type PlatformConfig,
} from "#account/contracts.ts";
import { aiModelInjectionToken } from "#core/ai-engine/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { provide } from "#core/container/injectable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  aiModelForOstrelGptInjectable,
  createOpenAiCompatibleInjectable,
} from "./page/provider.ts";
import { ostrelGptSpecifier } from "./profiles.ts";

it("asks by the token of the moment, as an answer may outlive one", async () => {
  const di = createContainer("window");
  // An observable box, so that the token can be replaced while the provider and the model stay as
  // they are.
  const token = observable.box("first");
  di.permitSideEffects();
  di.register(
    aiModelForOstrelGptInjectable,
    createOpenAiCompatibleInjectable,
    provide(ostrelIdAccessTokenInjectionToken, () => token),
    provide(
      ostrelPlatformConfigInjectionToken,
      () => ({ orvexAiGatewayURL: "https://gateway.example/v1" }) as PlatformConfig,
    ),
  );
  // Status 400 is one that the library does not retry, so each prompt makes exactly one request. A
  // new response is made for each call, because a body can be read only once.
  const fetch = vi.fn<typeof globalThis.fetch>(async () => new Response("{}", { status: 400 }));
  const getProvider = di.inject(aiModelInjectionToken.for(ostrelGptSpecifier));
  const model = (await getProvider({ profileId: "some-profile", fetch })).languageModel("gpt-4.1");

  // The prompt fails because of the 400, which doesn't matter here: only the request that was sent
  // is looked at.
  await generateText({ model, prompt: "Hello" }).catch(noop);
  token.set("second");
  await generateText({ model, prompt: "Hello" }).catch(noop);

  expect(
    fetch.mock.calls.map(([address, init]) => [
      address,
      new Headers(init?.headers).get("authorization"),
    ]),
  ).toEqual([
    ["https://gateway.example/v1/chat/completions", "Bearer first"],
    ["https://gateway.example/v1/chat/completions", "Bearer second"],
  ]);
});
