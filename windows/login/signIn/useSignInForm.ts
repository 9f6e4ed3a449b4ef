import { reactive, watch } from 'vue'
import { signIn, type AcceptedSignIn, type Credentials } from './signIn'

export interface SignInFormProps {
  /** Takes over once the account service has accepted; until it is done the form stays disabled. */
  enter: (accepted: AcceptedSignIn) => Promise<void>
}

/** What both sign-in forms share: the agreement, the message line and the call itself. */
export function useSignInForm({ enter }: SignInFormProps) {
  const form = reactive({ isAgree: true, isLogining: false, errorMsg: '', isSuccess: false })

  function say(message: string, isSuccess = false) {
    form.errorMsg = message
    form.isSuccess = isSuccess
  }

  watch(
    () => form.isAgree,
    (isAgree) => isAgree && say(''),
  )

  /** Says the first thing that is missing; answers whether nothing is. */
  function isComplete(...faults: string[]) {
    const agreement = form.isAgree ? '' : '请先阅读并同意用户协议和隐私政策'
    const fault = [agreement, ...faults].find(Boolean) ?? ''
    say(fault)
    return !fault
  }

  async function submit(credentials: Credentials, onAccepted?: () => void) {
    if (form.isLogining) return
    form.isLogining = true
    try {
      const { accepted, message } = await signIn(credentials)
      say(message, !!accepted)
      if (!accepted) return
      onAccepted?.()
      await enter(accepted)
    } finally {
      form.isLogining = false
    }
  }

  return { form, say, isComplete, submit }
}
