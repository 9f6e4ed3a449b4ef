import { notify } from '@/components/common/dialogs/notices'

/** The rows stay in the order before: without a word, the click on their header would seem lost. */
export const tellUnsorted = () => notify({ message: '未能排序，请稍后重试。', duration: 5_000 })
