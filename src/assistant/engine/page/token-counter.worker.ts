import { countTokens } from "gpt-tokenizer/encoding/o200k_base";

// What looks like a model's own marks is only text here.
const options = { disallowedSpecial: new Set<string>() };

addEventListener("message", ({ data: text }: MessageEvent<string>) =>
  postMessage(countTokens(text, options)),
);
