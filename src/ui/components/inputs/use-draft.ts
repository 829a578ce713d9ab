import { useEffect, useLayoutEffect, useRef, useState } from "react";

/**
 * The text that the user types, until he is done with it. Only what he has changed is handed over, at the
 * latest as the field goes. What he hasn't follows the value.
 */
export const useDraft = ({
  value,
  onCommit,
  getProblem = () => undefined,
}: {
  readonly value: string;
  readonly onCommit: (draft: string) => unknown;
  /** Says what is wrong with a text. A draft is then kept and not handed over. */
  readonly getProblem?: (draft: string) => string | undefined;
}) => {
  const [draft, setDraft] = useState<string>();
  const problem = getProblem(draft ?? value);

  const commit = () => {
    if (draft !== undefined && !problem) {
      setDraft(undefined);
      onCommit(draft);
    }
  };

  const latestCommit = useRef(commit);
  useLayoutEffect(() => {
    latestCommit.current = commit;
  });
  useEffect(() => () => latestCommit.current(), []);

  return { text: draft ?? value, setDraft, problem, commit };
};
