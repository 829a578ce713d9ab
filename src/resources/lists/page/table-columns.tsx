/*
 * Turns a column of a list into the definition that the table understands, and puts an error
 * boundary around each part that the column renders itself. When such a part throws, a short text
 * takes its place, while the failure is logged and reported under the column's source.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useDi } from "#core/container/components/use-inject.ts";
import type { ColumnDefinition } from "#ui/components/table/columns.ts";
import { tellOthersOfContributionFailure } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import type { AggregatedColumn } from "./list-columns.ts";

type LogError = (message: string, ...data: readonly unknown[]) => void;

/** Keeps a column that fails from taking the list along. */
export const ContributedTableColumnErrorBoundary = ({
  source,
  part,
  logError,
  children,
}: {
  /**
   * Names who contributed the column, in the log as well as in the report.
   */
  readonly source: string;
  /**
   * Ends the logged sentence, as in "failed to render a cell".
   */
  readonly part: string;
  readonly logError: LogError;
  readonly children: ReactNode;
}) => {
  const di = useDi();

  return (
    <FailureBoundary
      onFailure={(error, info) => {
        logError(
          `The table column contributed by "${source}" failed to render ${part}`,
          error,
          info.componentStack,
        );
        tellOthersOfContributionFailure(di, error, { surface: "table-column", id: source });
      }}
      renderFailure={() => "Could not be shown"}
    >
      {children}
    </FailureBoundary>
  );
};

type ContentProps<Item> = Pick<AggregatedColumn<Item>, "content"> & {
  readonly item: Item;
  /**
   * Columns of all lists pass through here, so the type of their parameter is given up and the
   * value handed on as it is.
   */
  readonly param: unknown;
};

/** Follows what a column reads. */
const Content = observer(<Item,>({ content, item, param }: ContentProps<Item>) =>
  content(item, param as never),
) as <Item>(props: ContentProps<Item>) => ReactNode;

/** The column of the table for a column of a list. */
export const toTableColumn = <Item,>(
  column: AggregatedColumn<Item>,
  logError: LogError,
): ColumnDefinition<Item, unknown> => {
  // Takes out what the definition calls by another name, wraps, or does not get: `rawContent` and
  // `showWithColumn` go no further. The rest passes unchanged.
  const {
    source,
    header: Header,
    content,
    rawContent,
    sortingCallback,
    showWithColumn,
    ...rest
  } = column;
  const boundary = { source, logError };

  return {
    ...rest,
    accessorFn: sortingCallback,
    header:
      typeof Header === "function"
        ? () => (
            <ContributedTableColumnErrorBoundary {...boundary} part="its header">
              <Header />
            </ContributedTableColumnErrorBoundary>
          )
        : Header,
    // `content` must run inside a component below the boundary: called right here, it would throw
    // before the boundary could catch it. As `Content` is an observer, a change in what one cell
    // reads renders that cell anew, not the table.
    renderValue: (item, param) => (
      <ContributedTableColumnErrorBoundary {...boundary} part="a cell">
        <Content content={content} item={item} param={param} />
      </ContributedTableColumnErrorBoundary>
    ),
  };
};
