import { type Result, result } from "#core/utilities/results/result.ts";
import type { FetchResponse } from "./contracts.ts";

/** In bytes. No page that people read is as long. */
export const longestPage = 8 * 1024 * 1024;

/** The text of an answer, or its beginning. Some answers have no end. */
export const readBeginning = async (
  response: Pick<FetchResponse, "stream">,
  limit = longestPage,
): Promise<Result<string>> => {
  const decoder = new TextDecoder();
  const pieces = response.stream();
  let text = "";
  let size = 0;

  while (size < limit) {
    const { done, value } = await pieces.next();

    if (done) {
      return result.map(value, () => text + decoder.decode());
    }

    text += decoder.decode(value.subarray(0, limit - size), { stream: true });
    size += value.length;
  }

  await pieces.return(result.ok());

  return result.ok(text);
};
