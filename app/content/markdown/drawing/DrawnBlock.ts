import { computed, defineComponent, type FunctionalComponent, h, onErrorCaptured, shallowRef } from 'vue'
import { toBatches } from '@/foundation/runtime/toBatches'
import { type Direction, directionOfRows } from '@/ui/text/textDirection'
import type { AnswerBlock, Piece } from '../reading/parseBlocks'
import { type Look, renderSource, renderTokens } from './renderTokens'
import { openingWords } from './wordsIn'

interface RowLook extends Look {
  /** The direction of the table or list. */
  around?: Direction
}

const ROWS_IN_A_RUN = 32
const LOOK = ['isDark', 'plainCode', 'isGrowing', 'isRevealed', 'isSliced', 'direction', 'isLoose'] as const

/** Renders a block of an answer. On an error it shows the block's source. */
export const DrawnBlock = defineComponent(
  (props: Look & { block: AnswerBlock }) => {
    const failed = shallowRef<AnswerBlock>()
    onErrorCaptured((error) => {
      console.warn('[markdown] a block could not be drawn and is shown as its source', error)
      failed.value = props.block
      return false
    })
    return () => (failed.value === props.block ? renderSource(props.block.source) : h(BlockContent, props))
  },
  { props: ['block', ...LOOK] },
)

const BlockContent = defineComponent(
  (props: Look & { block: AnswerBlock }) => {
    const runs = computed<Piece[][]>((before) => toBatches(props.block.rows, ROWS_IN_A_RUN, before))
    return () => {
      const { block, isGrowing: _, ...look } = props
      const isTable = block.tokens[0]!.type === 'table_open'
      const direction = block.rows.length ? directionOfRows(openingWords([block]), look.direction) : undefined
      const rowLook = { ...look, isLoose: block.isLoose, around: direction ?? look.direction }
      const nodes = runs.value.map((rows) => h(RowRun, { ...rowLook, rows, isTable }))
      const body = nodes.length ? { nodes, direction } : undefined
      return renderTokens(block.tokens, props, { direction: look.direction }, body)
    }
  },
  { props: ['block', ...LOOK] },
)

/** Rows are components, so that unchanged ones aren't re-rendered. */
const RowRun: FunctionalComponent<RowLook & { rows: Piece[]; isTable: boolean }> = ({
  rows,
  isTable,
  ...look
}) => {
  const nodes = rows.map((row) => h(Row, { ...look, row }))
  return isTable ? h('tbody', nodes) : nodes
}
RowRun.props = ['rows', 'isTable', 'around', ...LOOK]

const Row: FunctionalComponent<RowLook & { row: Piece }> = ({ row, around, ...look }) =>
  renderTokens(row.tokens, look, { direction: around })[0]
Row.props = ['row', 'around', ...LOOK]
