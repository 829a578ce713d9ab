/*
 * Draws findings as a sortable table with an explanation under each row and a button that exports
 * them as CSV. Callers describe their columns once, and the same description feeds the cells, the
 * sorting and the export. The column's header is the key that ties these together, so headers must
 * be unique within a table.
 */
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { FileDownloadIcon } from "#ui/components/icons/named-icons.tsx";
import { Table, TableHead, TableRow } from "#ui/components/table-legacy/table.tsx";
import { TableCell } from "#ui/components/table-legacy/table-cell.tsx";
import { Button, Div } from "#ui/elements/elements.ts";
import { getSeverityRank } from "../severities.ts";
import { exportFindingsInjectable } from "./export-findings.ts";
import { SeverityBadge } from "./severities.tsx";

/**
 * The text is used for all purposes unless overridden: render replaces it in the cell and
 * getSortValue in sorting. The export takes the text in any case.
 */
export type FindingColumn<Item> = {
  readonly header: string;
  readonly getText: (item: Item) => string;
  readonly render?: (item: Item) => ReactNode;
  readonly getSortValue?: (item: Item) => string | number;
};

/** The severity of a finding, which is sorted by how bad it is. */
export const severityColumn: FindingColumn<{ readonly severity: string }> = {
  header: "Severity",
  getText: ({ severity }) => severity,
  render: ({ severity }) => <SeverityBadge severity={severity} />,
  // Sorted as text, LOW would come before MEDIUM.
  getSortValue: ({ severity }) => getSeverityRank(severity),
};

/** The findings of a scan, with a line below each row that explains it. Nothing where nothing was found. */
export const FindingsTable = <Item extends object>({
  id,
  items,
  columns,
  getId,
  getExplanation,
  exportFileName,
}: {
  readonly id: string;
  readonly items: readonly Item[];
  readonly columns: readonly FindingColumn<Item>[];
  /**
   * Becomes the React key of the row, so it must differ between the items of one table.
   */
  readonly getId: (item: Item) => string;
  readonly getExplanation: (item: Item) => string;
  readonly exportFileName: string;
}) => {
  // Hooks must run in the same order on each render, so this stands before the early return.
  const exportFindings = useInject(exportFindingsInjectable);

  if (items.length === 0) {
    return null;
  }

  // Later entries win in fromEntries, so a column with the header "Description" would be replaced
  // by the explanation.
  const toRecord = (item: Item) =>
    Object.fromEntries([
      ...columns.map(({ header, getText }) => [header, getText(item)] as const),
      ["Description", getExplanation(item)],
    ]);

  // The names in sortable and the sortBy of the head cells are both the header, and have to match
  // for sorting to work. The export takes the items in the order in which they were passed.
  return (
    <Div $className="FindingsTable">
      <Table
        id={id}
        items={items}
        sortable={Object.fromEntries(
          columns.map(({ header, getText, getSortValue = getText }) => [header, getSortValue]),
        )}
        renderRow={(item) => (
          <TableRow key={getId(item)} sortItem={item}>
            {columns.map(({ header, getText, render = getText }) => (
              <TableCell key={header}>{render(item)}</TableCell>
            ))}
            <Div $className="explanation">{getExplanation(item)}</Div>
          </TableRow>
        )}
      >
        <TableHead flat>
          {columns.map(({ header }) => (
            <TableCell key={header} sortBy={header}>
              {header}
            </TableCell>
          ))}
        </TableHead>
      </Table>
      <Button
        $color="link"
        $flex={{ verticalAlign: "center", gap: "xxs" }}
        $padding={{ vertical: "xs", left: "s" }}
        $onClick={() => exportFindings(exportFileName, items.map(toRecord))}
      >
        <FileDownloadIcon $size="m" />
        Export to CSV
      </Button>
    </Div>
  );
};

/**
 * The explanation takes the full width, so the wrapping row puts it on a line of its own. Rows out
 * of view are not rendered: 64px stands in for their height until they have been drawn once, after
 * which the browser remembers the real one.
 */
export const findingsTableStylesheet = asStylesheet({
  id: "dashboards/security/page/findings-table.css",
  css: `
@layer components {
  .FindingsTable {
    .TableRow {
      flex-wrap: wrap;
      align-items: flex-start;
      /* There may be a thousand, of which few are in view. */
      content-visibility: auto;
      contain-intrinsic-height: auto 64px;
    }

    .TableCell {
      padding: 8px 8px 4px 0;
      overflow-wrap: anywhere;
    }

    /* Few names of faults are shorter than "CVE-2026-12345". */
    .TableCell:first-child { flex-grow: 1.5 }

    .explanation {
      flex: 0 0 100%;
      padding: 0 0 8px 12px;
      color: var(--textColorPrimary);
      overflow-wrap: anywhere;
    }
  }
}
`,
});
