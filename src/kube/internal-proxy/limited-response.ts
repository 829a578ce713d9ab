import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { type OnPiece, readLimitedText } from "#kube/api/read-answer.ts";

/** An answer of a cluster as its client takes it, which reads no more of it than such an answer may have. */
export const toLimitedResponse = (
  response: Response,
  request: { readonly path: string; readonly method: string | undefined },
) => {
  const { ok, status, statusText, headers } = response;

  return {
    ok,
    status,
    statusText,
    headers,
    text: withTryForResult((onPiece?: OnPiece) =>
      readLimitedText(response, { ...request, onPiece }),
    ),
  };
};
