import type { CodeLanguage } from '@/uikit/code/languages'

interface ConnectionSample {
  value: string
  title: string
  language: CodeLanguage
  install: string
  /** Asks a chat model one question. */
  code: string
  /** Has an embedding model turn a text into a vector. */
  embeddingCode: string
}

const prompt = '"Write a one-sentence bedtime story about a unicorn."'

/** Short programs for this model. */
export function connectionSamples(baseAddress: string, apiName = ''): ConnectionSample[] {
  const [address, model] = [baseAddress, apiName].map((text) => JSON.stringify(text))
  const javascriptClient = `import OpenAI from "openai";

const client = new OpenAI({
  apiKey: process.env.ZORUN_AI_API_KEY,
  baseURL: ${address},
});`
  const pythonClient = `import os
from openai import OpenAI

client = OpenAI(
    api_key=os.environ["ZORUN_AI_API_KEY"],
    base_url=${address},
)`
  const goClient = `package main

import (
  "context"
  "fmt"
  "os"

  openai "github.com/openai/openai-go/v3"
  "github.com/openai/openai-go/v3/option"
)

func main() {
  client := openai.NewClient(
    option.WithAPIKey(os.Getenv("ZORUN_AI_API_KEY")),
    option.WithBaseURL(${address}),
  )`
  const rubyClient = `require "bundler/setup"
require "openai"

client = OpenAI::Client.new(
  api_key: ENV["ZORUN_AI_API_KEY"],
  base_url: ${address}
)`
  return [
    {
      value: 'javascript',
      title: 'JavaScript',
      language: 'javascript',
      install: 'npm install openai',
      code: `${javascriptClient}

const completion = await client.chat.completions.create({
  model: ${model},
  messages: [{ role: "user", content: ${prompt} }],
});

console.log(completion.choices[0].message.content);`,
      // Unless told otherwise this library asks for base64, and reads the numbers of a gateway without that as nothing.
      embeddingCode: `${javascriptClient}

const response = await client.embeddings.create({
  model: ${model},
  input: ${prompt},
  encoding_format: "float",
});

console.log(response.data[0].embedding);`,
    },
    {
      value: 'python',
      title: 'Python',
      language: 'python',
      install: 'pip install openai',
      code: `${pythonClient}

completion = client.chat.completions.create(
    model=${model},
    messages=[{"role": "user", "content": ${prompt}}],
)

print(completion.choices[0].message.content)`,
      embeddingCode: `${pythonClient}

response = client.embeddings.create(
    model=${model},
    input=${prompt},
)

print(response.data[0].embedding)`,
    },
    {
      value: 'dotnet',
      title: '.NET',
      language: 'csharp',
      install: 'dotnet add package OpenAI',
      code: `using System;
using System.ClientModel;
using OpenAI;
using OpenAI.Chat;

ChatClient client = new(
    model: ${model},
    credential: new ApiKeyCredential(Environment.GetEnvironmentVariable("ZORUN_AI_API_KEY")!),
    options: new OpenAIClientOptions { Endpoint = new Uri(${address}) }
);

ChatCompletion completion = client.CompleteChat(${prompt});

Console.WriteLine(completion.Content[0].Text);`,
      embeddingCode: `using System;
using System.ClientModel;
using OpenAI;
using OpenAI.Embeddings;

EmbeddingClient client = new(
    model: ${model},
    credential: new ApiKeyCredential(Environment.GetEnvironmentVariable("ZORUN_AI_API_KEY")!),
    options: new OpenAIClientOptions { Endpoint = new Uri(${address}) }
);

OpenAIEmbedding embedding = client.GenerateEmbedding(${prompt});

Console.WriteLine(string.Join(", ", embedding.ToFloats().ToArray()));`,
    },
    {
      value: 'java',
      title: 'Java',
      language: 'java',
      install: `<dependency>
  <groupId>com.openai</groupId>
  <artifactId>openai-java</artifactId>
  <version>4.0.0</version>
</dependency>`,
      code: `import com.openai.client.OpenAIClient;
import com.openai.client.okhttp.OpenAIOkHttpClient;
import com.openai.models.chat.completions.ChatCompletionCreateParams;

public class Main {
    public static void main(String[] args) {
        OpenAIClient client = OpenAIOkHttpClient.builder()
            .apiKey(System.getenv("ZORUN_AI_API_KEY"))
            .baseUrl(${address})
            .build();

        ChatCompletionCreateParams params = ChatCompletionCreateParams.builder()
            .model(${model})
            .addUserMessage(${prompt})
            .build();

        client.chat().completions().create(params).choices()
            .forEach(choice -> choice.message().content().ifPresent(System.out::println));
    }
}`,
      embeddingCode: `import com.openai.client.OpenAIClient;
import com.openai.client.okhttp.OpenAIOkHttpClient;
import com.openai.models.embeddings.EmbeddingCreateParams;

public class Main {
    public static void main(String[] args) {
        OpenAIClient client = OpenAIOkHttpClient.builder()
            .apiKey(System.getenv("ZORUN_AI_API_KEY"))
            .baseUrl(${address})
            .build();

        EmbeddingCreateParams params = EmbeddingCreateParams.builder()
            .model(${model})
            .input(${prompt})
            .build();

        System.out.println(client.embeddings().create(params).data().get(0).embedding());
    }
}`,
    },
    {
      value: 'go',
      title: 'Go',
      language: 'go',
      install: `import (
  openai "github.com/openai/openai-go/v3"
)`,
      code: `${goClient}

  completion, err := client.Chat.Completions.New(context.Background(), openai.ChatCompletionNewParams{
    Model: ${model},
    Messages: []openai.ChatCompletionMessageParamUnion{
      openai.UserMessage(${prompt}),
    },
  })
  if err != nil {
    panic(err)
  }

  fmt.Println(completion.Choices[0].Message.Content)
}`,
      embeddingCode: `${goClient}

  response, err := client.Embeddings.New(context.Background(), openai.EmbeddingNewParams{
    Model: ${model},
    Input: openai.EmbeddingNewParamsInputUnion{OfString: openai.String(${prompt})},
  })
  if err != nil {
    panic(err)
  }

  fmt.Println(response.Data[0].Embedding)
}`,
    },
    {
      value: 'ruby',
      title: 'Ruby',
      language: 'ruby',
      install: 'gem "openai"',
      code: `${rubyClient}

completion = client.chat.completions.create(
  model: ${model},
  messages: [{ role: "user", content: ${prompt} }]
)

puts completion`,
      embeddingCode: `${rubyClient}

response = client.embeddings.create(
  model: ${model},
  input: ${prompt}
)

puts response`,
    },
  ]
}
