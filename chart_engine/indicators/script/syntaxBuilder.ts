/*
 * Makes the tree nodes of a script while it is parsed and collects, as a side effect, which market
 * data the script will read. Identifiers and calls are checked when their nodes are made, and what
 * they need goes into flags, sets and lists on the builder. GetDataJobList turns these into one
 * ordered job list, so it belongs after the last statement. The notes only grow, so each script
 * needs a builder of its own. A name that does not match any rule is passed over here and fails
 * only when the script reads it.
 */
import { customFunctions, customVariables } from './customNames'
import {
  GetFinnanceJobID,
  GetMarginJobID,
  GetNewsAnalysisID,
  GetSectionFinanceID,
  GetSectionReportPeriod,
  ScriptJobId,
  type ScriptJob,
  type SectionFinance,
} from './dataJobs'
import type {
  AssignmentNode,
  BinaryNode,
  CallNode,
  ExpressionNode,
  IdentifierNode,
  LiteralNode,
  MemberNode,
  ProgramNode,
  SequenceNode,
  StatementNode,
  UnaryNode,
} from './nodes'
import type { ScriptPosition } from './scriptError'

/**
 * Both spellings count, since the tokenizer delivers && and || as punctuators but AND and OR as
 * keywords.
 */
const logicalOperators = new Set(['||', '&&', 'AND', 'OR'])

/**
 * JSSymbolData resolves the same names in its columnNames. A name added only there would be
 * readable without a job that brings the bars.
 */
const ownColumns = 'CLOSE C VOL V OPEN O HIGH H LOW L AMOUNT AMO VOLINSTK'.split(' ')
const ownVariables = new Set(ownColumns)
const indexVariables = new Set(
  'INDEXA INDEXC INDEXH INDEXL INDEXO INDEXV INDEXDEC INDEXADV'.split(' '),
)
/** Columns that, called like a function, read another security. "C" alone is no such function. */
const otherSecurityFunctions = new Set(ownColumns.filter((name) => name !== 'C'))
/**
 * Typed as unknown so that `has` accepts whatever valueOf returns, undefined included.
 */
const longerPeriods = new Set<unknown>(['DAY', 'WEEK', 'YEAR', 'MONTH'])

type FunctionNote = (builder: ScriptSyntaxBuilder, job: Required<CallNote>) => void
/**
 * A call as the rules see it, before its node exists. The token is the place that a job reports
 * when it fails.
 */
interface CallNote {
  name: string
  args: ExpressionNode[]
  token: ScriptPosition | undefined
}

/** Which data the call of a function needs. */
const functionNotes = new Map<string, FunctionNote>()
/**
 * Registers one rule under several names separated by blanks; a later rule for the same name
 * replaces the earlier one.
 */
function note(names: string, rule: FunctionNote) {
  for (const name of names.split(' ')) functionNotes.set(name, rule)
}
// The field number does not matter here: one quote serves every DYNAINFO of the script, so a flag
// is enough.
note('DYNAINFO', (b) => (b.IsNeedLatestData = true))
// A number without a job adds nothing and raises no error at this point; JSSymbolData throws when
// the script reads the value.
note('FINANCE', (b, { args }) => add(b.IsNeedFinanceData, GetFinnanceJobID(valueOf(args[0]))))
note('MARGIN', (b, { args }) => add(b.IsNeedMarginData, GetMarginJobID(valueOf(args[0]))))
note('NEWS', (b, { args }) => add(b.IsNeedNewsAnalysisData, GetNewsAnalysisID(valueOf(args[0]))))
// Pushed once a call, because the arguments are part of the key under which the reply is later
// looked up.
note('HK2SHSZ', (b, call) =>
  b.NeedHK2SHSZData.push(functionJob(ScriptJobId.JOB_DOWNLOAD_HK_TO_SHSZ, call)),
)
// These functions divide the volume by the capital in circulation.
note('COST WINNER PPART COSTEX LWINNER PWINNER', (b) =>
  add(b.IsNeedFinanceData, ScriptJobId.JOB_DOWNLOAD_FLOW_EQUITY_DATA),
)
note('BETA', (b) => (b.IsNeedIndexData = true))
note('UPCOUNT DOWNCOUNT', (b, call) =>
  b.NeedBlockIncreaseData.push(functionJob(ScriptJobId.JOB_DOWNLOAD_INDEX_INCREASE_DATA, call)),
)
note('STKINDI', (b, call) => b.ExecuteIndex.push(functionJob(ScriptJobId.JOB_EXECUTE_INDEX, call)))
// COVER_C('WEEK') asks for day bars; a first argument that is not one of the longer periods leaves
// the flag as it is.
note('COVER_C COVER_O COVER_H COVER_L COVER_A COVER_V', (b, { args }) => {
  if (longerPeriods.has(valueOf(args[0]))) b.IsNeedSymbolDayData = true
})
// An argument that is no literal arrives as undefined.
note('SF', (b, { args }) => b.NoteSectionFinance(args.map(valueOf)))
note('LOADAPIDATA', (b, call) =>
  b.IsAPIData.push(namedJob(ScriptJobId.JOB_DOWNLOAD_CUSTOM_API_DATA, call)),
)
// `CLOSE('000001.sz')` thus becomes a job for the other security, with the symbol among its
// arguments.
note([...otherSecurityFunctions].join(' '), (b, call) =>
  b.OtherSymbolData.push(namedJob(ScriptJobId.JOB_DOWNLOAD_OTHER_SYMBOL_DATA, call)),
)

/** Builds the nodes of a script's tree, and notes on the way which data the script will need. */
export class ScriptSyntaxBuilder {
  /**
   * Each flag stands for a single job, however often the script names such data.
   */
  IsNeedSymbolData = false
  IsNeedIndexData = false
  IsNeedLatestData = false
  IsNeedLatestIndexData = false
  IsNeedSymbolDayData = false
  /**
   * The sets drop repeated ids and keep the order of first use, which is also the order of the
   * jobs made from them.
   */
  readonly IsNeedFinanceData = new Set<number>()
  readonly IsNeedMarginData = new Set<number>()
  readonly IsNeedNewsAnalysisData = new Set<number>()
  readonly IsNeedSymbolExData = new Set<number>()
  /**
   * One entry a report period, with the key as in "2020-1"; its fields are gathered so that they
   * travel in one request.
   */
  readonly IsNeedSectionFinance = new Map<string, SectionFinance>()
  /**
   * The lists keep repetitions: two calls give two jobs, each with its own arguments and position.
   */
  readonly NeedBlockIncreaseData: ScriptJob[] = []
  readonly NeedHK2SHSZData: ScriptJob[] = []
  readonly IsCustomFunction: ScriptJob[] = []
  readonly IsCustomVariant: ScriptJob[] = []
  readonly IsAPIData: ScriptJob[] = []
  readonly ExecuteIndex: ScriptJob[] = []
  readonly OtherSymbolData: ScriptJob[] = []
  /** Names that earlier statements gave a value: from then on they are no data of the market. */
  private readonly defined = new Set<string>()

  Script(body: StatementNode[]): ProgramNode {
    return { Type: 'Program', Body: body, SourceType: '公式脚本' }
  }

  ExpressionStatement(expression: ExpressionNode): StatementNode {
    return { Type: 'ExpressionStatement', Expression: expression }
  }

  EmptyStatement(): StatementNode {
    return { Type: 'EmptyStatement' }
  }

  SequenceExpression(list: ExpressionNode[]): SequenceNode {
    return { Type: 'SequenceExpression', Expression: list }
  }

  /**
   * The two kinds differ only in Type: `A AND B` is a LogicalExpression, `A+B` a BinaryExpression.
   */
  BinaryExpression(operator: string, left: ExpressionNode, right: ExpressionNode): BinaryNode {
    const type = logicalOperators.has(operator) ? 'LogicalExpression' : 'BinaryExpression'
    return { Type: type, Operator: operator, Left: left, Right: right }
  }

  Literal(value: number | string, raw: string): LiteralNode {
    return { Type: 'Literal', Value: value, Raw: raw }
  }

  AssignmentExpression(
    operator: string,
    left: IdentifierNode,
    right: ExpressionNode,
  ): AssignmentNode {
    // The right side is already built by now, so its names were checked before this one counts as
    // defined. In `VOL:VOL*2` the inner VOL still asks for the bars, but a VOL in a later
    // statement does not.
    this.defined.add(left.Name)
    return { Type: 'AssignmentExpression', Operator: operator, Left: left, Right: right }
  }

  UnaryExpression(operator: string, argument: ExpressionNode): UnaryNode {
    return { Type: 'UnaryExpression', Operator: operator, Argument: argument, Prefix: true }
  }

  StaticMemberExpression(object: ExpressionNode, property: IdentifierNode): MemberNode {
    return { Type: 'MemberExpression', Computed: false, Object: object, Property: property }
  }

  Identifier(name: string, token?: ScriptPosition): IdentifierNode {
    this.VerifySymbolVariable(name, token)
    return { Type: 'Identifier', Name: name, Token: token }
  }

  /**
   * The callee is checked as a function and not as a variable, so `CLOSE('000001.sz')` does not
   * ask for the chart's own bars here.
   */
  CallExpression(callee: IdentifierNode, args: ExpressionNode[], token?: ScriptPosition): CallNode {
    this.VerifySymbolFunction(callee, args, token)
    return { Type: 'CallExpression', Callee: callee, Arguments: args }
  }

  VerifySymbolVariable(name: string, token?: ScriptPosition) {
    // This has to come first: after `CAPITAL:=5` the name is the script's own, and a download for
    // it would be wasted.
    if (this.defined.has(name)) return
    // The first match wins. Custom variables stand last, so one that shares its name with market
    // data is treated as market data.
    if (indexVariables.has(name)) this.IsNeedIndexData = true
    else if (ownVariables.has(name)) this.IsNeedSymbolData = true
    else if (name === 'VOLR') this.IsNeedSymbolExData.add(ScriptJobId.JOB_DOWNLOAD_VOLR_DATA)
    else if (name === 'HYBLOCK' || name === 'DYBLOCK' || name === 'GNBLOCK')
      this.IsNeedSymbolExData.add(ScriptJobId.JOB_DOWNLOAD_GROUP_DATA)
    else if (name === 'CAPITAL') this.IsNeedFinanceData.add(ScriptJobId.JOB_DOWNLOAD_CAPITAL_DATA)
    else if (name === 'EXCHANGE') this.IsNeedFinanceData.add(ScriptJobId.JOB_DOWNLOAD_EXCHANGE_DATA)
    else if (name === 'FROMOPEN') this.IsNeedLatestIndexData = true
    else if (name === 'ADVANCE' || name === 'DECLINE')
      this.NeedBlockIncreaseData.push({
        ID: ScriptJobId.JOB_DOWNLOAD_INDEX_INCREASE_DATA,
        IsSelfSymbol: true,
        FunctionName: name,
        Token: token,
      })
    else if (customVariables.has(name))
      this.IsCustomVariant.push({ Name: name, ID: ScriptJobId.JOB_CUSTOM_VARIANT_DATA })
  }

  VerifySymbolFunction(callee: IdentifierNode, args: ExpressionNode[], token?: ScriptPosition) {
    const call = { name: callee.Name, args, token }
    // Here the custom name goes first: a custom function called FINANCE gets the custom job and
    // not the finance one.
    if (customFunctions.has(call.name))
      this.IsCustomFunction.push(namedJob(ScriptJobId.JOB_CUSTOM_FUNCTION_DATA, call))
    else functionNotes.get(call.name)?.(this, call)
  }

  NoteSectionFinance([year, quarter, field]: unknown[]) {
    const period = GetSectionReportPeriod(year, quarter)
    const id = GetSectionFinanceID(field)
    // An impossible period or an unknown field makes no job; reading it later gives null.
    if (!period || id === undefined) return
    const key = `${period.Year}-${period.Quarter}`
    // SF(2020,1,'EPS') and SF(2020,1,'ROE') meet in the entry "2020-1" with two field ids.
    const entry = this.IsNeedSectionFinance.get(key) ?? { Period: period, Fields: new Set() }
    entry.Fields.add(id)
    this.IsNeedSectionFinance.set(key, entry)
  }

  /** The jobs in the order in which they have to be served. */
  GetDataJobList(): ScriptJob[] {
    // The order of the rows is the order of the jobs, whatever order the script names the data in.
    const flags: [boolean, number][] = [
      [this.IsNeedSymbolData, ScriptJobId.JOB_DOWNLOAD_SYMBOL_DATA],
      [this.IsNeedIndexData, ScriptJobId.JOB_DOWNLOAD_INDEX_DATA],
      [this.IsNeedLatestData, ScriptJobId.JOB_DOWNLOAD_SYMBOL_LATEST_DATA],
      [this.IsNeedSymbolDayData, ScriptJobId.JOB_DOWNLOAD_SYMBOL_DAY_DATA],
      [this.IsNeedLatestIndexData, ScriptJobId.JOB_DOWNLOAD_LATEST_INDEX_DATA],
    ]
    const byId = (ids: Iterable<number>) => Array.from(ids, (ID): ScriptJob => ({ ID }))
    // The order follows the kinds of data and not the script. Within one kind the order of first
    // use remains.
    return [
      ...byId(flags.filter(([isNeeded]) => isNeeded).map(([, id]) => id)),
      ...this.NeedBlockIncreaseData,
      ...byId([...this.IsNeedFinanceData].flatMap(withPreparation)),
      ...byId(this.IsNeedMarginData),
      ...this.NeedHK2SHSZData,
      ...byId(this.IsNeedNewsAnalysisData),
      ...byId(this.IsNeedSymbolExData),
      ...Array.from(this.IsNeedSectionFinance, ([Key, entry]) => ({
        ID: ScriptJobId.JOB_DOWNLOAD_SECTION_SF,
        SF: { Key, ...entry },
      })),
      ...this.IsCustomVariant,
      ...this.IsAPIData,
      ...this.IsCustomFunction,
      ...this.ExecuteIndex,
      ...this.OtherSymbolData,
    ]
  }
}

/** The dividend yield is computed from the market value. */
function withPreparation(id: number): number[] {
  // FINANCE(45) therefore gives the market value job and then the yield job. With the order turned
  // round, the yield would find no market values and be NaN on every bar.
  return id === ScriptJobId.JOB_DOWNLOAD_DIVIDEND_YIELD_DATA
    ? [ScriptJobId.JOB_DOWNLOAD_MARKETVALUE_DATA, id]
    : [id]
}

/**
 * Differs from namedJob in the field that carries the name: FunctionName here, Name there. Whoever
 * serves a job must read the matching one.
 */
function functionJob(id: number, { name, args, token }: CallNote): ScriptJob {
  return { ID: id, Args: args, FunctionName: name, Token: token }
}

function namedJob(id: number, { name, args, token }: CallNote): ScriptJob {
  return { ID: id, Name: name, Args: args, Token: token }
}

/**
 * Only a plain literal has a value while parsing. A variable gives undefined, and so does -1,
 * which is a UnaryExpression.
 */
function valueOf(node: ExpressionNode | undefined): unknown {
  return node?.Type === 'Literal' ? node.Value : undefined
}

function add(ids: Set<number>, id: number | undefined) {
  if (id !== undefined) ids.add(id)
}
