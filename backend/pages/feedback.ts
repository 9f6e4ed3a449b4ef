/*
 * Offers a feedback form and the page that answers it, which either thanks the user or asks for a
 * description.
 */
import { text, type Params } from '../http/call'
import { leaveByEscape, page } from './frame'

const kinds = ['功能建议', '数据问题', '使用故障', '其他']

/**
 * The field's own message must be cleared on input: while one is set, the browser holds the field
 * invalid.
 */
export const feedback = page(
  '用户反馈',
  `<form method="post" action="/web/page/feedback">
     <h2>反馈类型</h2>
     <div class="row">${kinds.map((kind, index) => `<label><input type="radio" name="kind" value="${kind}" ${index ? '' : 'checked'}> ${kind}</label>`).join('')}</div>
     <h2>问题描述</h2>
     <textarea name="content" rows="6" maxlength="500" required placeholder="请描述您遇到的问题或建议，500字以内"
       oninvalid="setCustomValidity('请填写问题描述')" oninput="setCustomValidity('')"></textarea>
     <h2>联系方式 <small>选填</small></h2>
     <div class="row"><input name="contact" size="32" placeholder="手机号或邮箱"><button class="primary">提交</button></div>
   </form>${leaveByEscape}`,
)

/**
 * Blanks alone satisfy the browser's required check, so the text is trimmed and looked at again
 * here.
 */
export function feedbackAnswer(params: Params) {
  const answer = text(params, 'content').trim()
    ? '<h1>感谢您的反馈</h1><p>本地模拟服务已收到您的意见。<a href="/web/page/2011">继续反馈</a></p>'
    : '<h1>请填写问题描述</h1><p><a href="/web/page/2011">返回</a></p>'
  return page('用户反馈', answer + leaveByEscape)
}
