/*
 * Themes a legal text by its address: theme=dark gives the body the class Dark and a light text
 * colour, while an unknown or missing theme sets neither.
 */
import './legal.css'

type Theme = [name: string, colour: string]

const white: Theme = ['White', '#333']
const dark: Theme = ['Dark', '#ebedee']
const themes: Record<string, Theme> = { White: white, white, Dark: dark, dark }

const theme = themes[new URLSearchParams(location.search).get('theme') ?? '']

// A module runs once the document is there.
document.body.style.background = 'transparent'
if (theme) [document.body.className, document.body.style.color] = theme
