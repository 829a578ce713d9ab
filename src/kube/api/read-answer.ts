import { getErrorStatus } from "./kube-status.ts";
import { parseKubeApi } from "./paths.ts";

// Whoever answers may be a stranger, and answer without an end.

/** In megabytes, of all but lists, and of each event of a watch. */
const largestAnswer = 64;

/** In megabytes. Five hundred Secrets can take that much. */
const largestList = 500;

/** The status by which HTTP tells of what is too large. */
const tooLarge = 413;

/** Whether a request failed for the size of its answer. That would be as large the next time, so nobody asks again. */
export const isForTooLargeAnswer = (error: unknown): boolean => getErrorStatus(error) === tooLarge;

/** A list that is longer has no end: clusters are built for a third of that. */
const mostObjects = 500_000;

const tellTooLarge = (message: string): never => {
  throw Object.assign(new Error(message), { code: tooLarge });
};

/** Throws for a list whose server always names a next page. */
export const checkLengthOfList = (length: number): void => {
  if (length > mostObjects) {
    tellTooLarge(`The list has more than ${mostObjects.toLocaleString("en")} objects`);
  }
};

/** Counts the size of an answer as it comes, and throws once it is too large. */
export const countSize = (megabytes = largestAnswer) => {
  let size = 0;

  return (added: number): void => {
    size += added;

    if (size > megabytes * 1024 * 1024) {
      tellTooLarge(`The answer is larger than ${megabytes} MB`);
    }
  };
};

/** Is told each piece of an answer as it comes, and all that it ends. */
export type OnPiece = (piece: string, text: string) => void;

/** Reads what a cluster answers to a request, as far as it is no larger than such an answer may be. */
export const readLimitedText = async (
  {
    body,
    ok = true,
  }: { readonly body: Response["body"] | AsyncIterable<Uint8Array>; readonly ok?: boolean },
  {
    path = "",
    method = "get",
    onPiece,
  }: {
    readonly path?: string;
    readonly method?: string | undefined;
    readonly onPiece?: OnPiece | undefined;
  } = {},
): Promise<string> => {
  // Where one reads a list, one also creates objects, and is refused.
  const parsed = ok && method.toLowerCase() === "get" ? parseKubeApi(path) : undefined;
  const count = countSize(parsed && !parsed.name ? largestList : largestAnswer);
  const decoder = new TextDecoder();
  let text = "";

  for await (const piece of (body ?? []) as AsyncIterable<Uint8Array>) {
    count(piece.length);
    const added = decoder.decode(piece, { stream: true });
    text += added;
    onPiece?.(added, text);
  }

  return text + decoder.decode();
};
